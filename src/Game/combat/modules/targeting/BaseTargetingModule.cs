using Engine;

/// <summary>Says where an attack or an effect lands. Shared by all that name it, so it remembers nothing and changes nothing.</summary>
public abstract class BaseTargetingModule : ContentRecord
{
    public TargettingDirection targettingDirection;

    /// <summary>Null for no answer, which is another thing than an empty one.</summary>
    public abstract TargetingResult? FindTargets(TargetingContext context);
}

public enum TargettingDirection
{
    /// <summary>Offsets go up and to the right.</summary>
    World = 0,
    /// <summary>Offsets are those of somebody who looks up, and turn with him.</summary>
    Local = 1,
}
