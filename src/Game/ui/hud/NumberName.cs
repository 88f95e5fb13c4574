using Engine;

/// <summary>On a number or a bar of the HUD: what it is called, or does. <see cref="NumberNames"/> shows it.</summary>
public sealed class NumberName : Component
{
    public TextRecord? stat;

    /// <summary>Where the number comes from, if it isn't the stat itself. Such numbers lie at the left edge.</summary>
    public TextRecord? source;

    /// <summary>
    /// The item that the number counts, with a name and a use of its own. Such numbers lie at the upper edge.
    /// </summary>
    public Item? item;

    public Area Area => Object.Need<Box>().AreaOnCanvas;
}
