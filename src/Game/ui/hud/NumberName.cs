using Engine;

/// <summary>What a number beside the fight is called. <see cref="NumberNames"/> says it.</summary>
public sealed class NumberName : Component
{
    public TextRecord? stat;

    /// <summary>What it comes from, for a number that isn't the stat itself. It lies at the left edge.</summary>
    public TextRecord? source;

    public Area Area => Object.Need<Box>().AreaOnCanvas;
}
