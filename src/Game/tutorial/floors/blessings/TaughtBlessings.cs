/// <summary>The blessings that altars give while they are taught, each with its slot on the board.</summary>
public sealed class TaughtBlessings
{
    const int Any = -1,
        Second = 2,
        Third = 3;

    /// <summary>Taken since the lessons began.</summary>
    public int Count { get; private set; }

    /// <summary>The only slot on which a new one may be laid; -1 for any.</summary>
    public int Slot { get; set; } = Any;

    /// <summary>What the altar has given.</summary>
    public BlessInstance? Given { get; set; }

    public void AllowAnySlot() => Slot = Any;

    public void Forget() => (Count, Slot) = (0, Any);

    /// <summary>The small board grows with what lies on it, and at last it has a curse.</summary>
    public void Take()
    {
        Count++;
        BingoManager board = BingoManager.Instance;
        if (
            !TutorialManager.IsTutorialStage
            || board.currentBingoSize != BingoSize.Size3x3
            || Count is not (Second or Third)
        )
            return;
        board.UnlockSlot(Count - 1);
        if (Count == Third)
            board.Curses.CurseSlot(Third - 1);
    }

    /// <summary>The last one wasn't laid after all.</summary>
    public void TakeBack() => Count = Math.Max(0, Count - 1);
}
