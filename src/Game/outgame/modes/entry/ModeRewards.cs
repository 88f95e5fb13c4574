using Engine;

/// <summary>A row with the rewards of a mode on the chosen level.</summary>
public sealed class ModeRewards : Component
{
    /// <summary>
    /// The row's height, and what is added when the rewards lie on certain floors, which are named below them.
    /// </summary>
    public required float height,
        floorHeight;

    /// <summary>There are as many slots as a mode can have rewards.</summary>
    public required EntryRewardSlot[] slots;

    public void Show(IReadOnlyList<Line> lines)
    {
        Object.IsOn = lines.Count > 0;
        Object.Need<Box>().size.Y = lines.Any(static line => line.Floor > 0) ? height + floorHeight : height;
        for (int i = 0; i < slots.Length; i++)
        {
            slots[i].Object.IsOn = i < lines.Count;
            if (i < lines.Count)
                slots[i].Show(lines[i].Item, lines[i].Count, lines[i].Floor, lines[i].WasTaken);
        }
    }

    /// <param name="Floor">The floor on which the reward lies; 0 for the end of the mode.</param>
    public readonly record struct Line(ItemIDType Item, int Count, int Floor = 0, bool WasTaken = false);
}
