using Engine;

/// <summary>Public members that the game itself doesn't call, but others may.</summary>
public sealed partial class BingoManager
{
    /// <summary>Leaves an empty board that belongs to nobody.</summary>
    public void CleanUp()
    {
        _target = null;
        Empty();
        _lockedSlots.Clear();
        SaveSoon();
        TellBoardUpdated();
    }

    public void PlaceBlessing(BlessInstance bless, int x, int y)
    {
        BlessInstance?[,] board = GetCurrentBoardState();
        if (!IsOnBoard(x, y) || board[x, y] is not null)
            return;
        board[x, y] = bless;
        UpdateBoardState(board);
    }

    public BlessTag? GetBingoTagForSlot(int slotIndex) =>
        BingoLines.TagOf(slotIndex, CompletedLines, GetCurrentBoardState());

    public Color GetFrameColorForSlot(int slotIndex) => FrameColor(slotIndex, GetCurrentBoardState(), CompletedLines);

    public Color GetFrameColorForSlot(int slotIndex, BlessInstance?[,] boardState) =>
        FrameColor(slotIndex, boardState, FindAllCompletedLines(boardState));

    /// <summary>Closes one more slot for blessings.</summary>
    public void LockSlot(int index)
    {
        if (_lockedSlots.Add(index))
            TellBoardUpdated();
    }
}
