using Engine;

/// <summary>A blessing whose stacks go into the hero's skill when he lets it go.</summary>
public abstract class ReleasedBuff : GatheringBuff
{
    /// <summary>Flies ahead of the hero at that moment.</summary>
    public required Template released;
}
