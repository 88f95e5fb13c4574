using Engine;

/// <summary>What a number or a bar beside the fight is called, or does. <see cref="NumberNames"/> says it.</summary>
public sealed class NumberName : Component
{
    public TextRecord? stat;

    /// <summary>What it comes from, for a number that isn't the stat itself. It lies at the left edge.</summary>
    public TextRecord? source;

    /// <summary>What it counts, which has a name and a use of its own. It lies at the upper edge.</summary>
    public Item? item;

    public Area Area => Object.Need<Box>().AreaOnCanvas;
}
