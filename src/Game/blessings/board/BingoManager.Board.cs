/*
 * Reads the board straight from the live run on each call and keeps no copy, with the size
 * deciding whether the 3x3 or the 4x4 arrays are used.
 */
using Engine;

/// <summary>The board of the run, as the save holds it.</summary>
public partial class BingoManager
{
    public TagColorMapping? colorMapping;

    /// <summary>
    /// Only a saved size of 4 gives the large board; any other number, or no save manager, gives
    /// 3x3.
    /// </summary>
    public BingoSize currentBingoSize => SaveLoadDataManager.Instance?.Runtime.bingoSize == 4 ? BingoSize.Size4x4 : BingoSize.Size3x3;
    public int TotalSlots => (int)currentBingoSize * (int)currentBingoSize;

    /// <summary>A new array by column and row; null when there is no run.</summary>
    public BlessInstance?[,]? GetCurrentBoardState()
    {
        if (SaveLoadDataManager.Instance?.Runtime is not { } run) return null;
        int size = (int)currentBingoSize;
        string?[] placed = size == 4 ? run.bingo : run.bingo3x3;
        var board = new BlessInstance?[size, size];
        // In a 3x3 board slot 5 lands in column 5 % 3 = 2, row 5 / 3 = 1. An id without a saved
        // blessing leaves its slot null.
        for (int i = 0; i < size * size && i < placed.Length; i++)
            if (!string.IsNullOrEmpty(placed[i]) && run.blessings.Find(one => one.instanceId == placed[i]) is { } saved)
                board[i % size, i / size] = new BlessInstance { ActiveTags = [.. saved.activeTags] };
        return board;
    }

    /// <summary>
    /// Hands out the run's own array, so writing to it changes the run.
    /// </summary>
    public bool[]? GetCursedSlots() => SaveLoadDataManager.Instance?.Runtime is { } run ? currentBingoSize == BingoSize.Size4x4 ? run.cursedSlots : run.cursedSlots3x3 : null;

    public Color GetFrameColorForSlot(int slotIndex) => colorMapping?.noneBingoColor ?? Color.White;
}
