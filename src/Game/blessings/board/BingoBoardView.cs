using Engine;

/// <summary>A board of blessings on a screen.</summary>
public sealed class BingoBoardView : Component
{
    const int MostInARow = 4;

    /// <summary>Row by row.</summary>
    public required BingoSlotUI[] slots;

    /// <summary>Shows a board as it was kept, whatever has become of it since.</summary>
    public void UpdateBoardFromSnapshot(BlessInstance?[,]? boardState, int dimension, bool[]? cursedSlots, Color[]? frameColors, TagColorMapping? colorMapping)
    {
        if (boardState is null || dimension < 1) return;
        dimension = Math.Min(dimension, MostInARow);
        for (int i = 0; i < slots.Length && i < dimension * dimension; i++)
        {
            slots[i].SetBless(boardState[i % dimension, i / dimension], colorMapping, i < frameColors?.Length ? frameColors[i] : null);
            slots[i].SetCursed(i < cursedSlots?.Length && cursedSlots[i]);
        }
    }
}
