namespace Engine;

/// <summary>Fades and locks everything below it.</summary>
public sealed class Group : Component
{
    public float alpha = 1;

    /// <summary>How much of it has burnt away, from 0 to 1.</summary>
    public float burnt;

    /// <summary>Nothing below can be pressed, but it still covers what lies behind.</summary>
    public bool isLocked;

    /// <summary>Presses fall through to what lies behind.</summary>
    public bool letsThrough;

    /// <summary>Groups above it don't count.</summary>
    public bool ignoresParents;
}
