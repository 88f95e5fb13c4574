/// <summary>The blessings that altars give while they are taught, each with its slot on the board.</summary>
public sealed class TaughtBlessings
{
    /// <summary>
    /// The blessings, by the order in which the player gets them. The second and the third one open one more slot each.
    /// The third slot is cursed, and the fourth blessing completes a line.
    /// </summary>
    public const int First = 1,
        Second = 2,
        Cursed = 3,
        Line = 4;

    /// <summary>How many blessings were taken since the lessons began.</summary>
    public int Count { get; private set; }

    /// <summary>The only slot on which a new blessing may be laid; null for any.</summary>
    public int? Slot { get; set; }

    /// <summary>The blessing that the altar has given.</summary>
    public BlessInstance? Given { get; set; }

    public void Forget() => (Count, Slot) = (0, null);

    /// <summary>Counts a blessing that the player has taken, and opens its slot on the small board.</summary>
    public void Take()
    {
        Count++;
        BingoManager board = BingoManager.Instance;
        if (
            !TutorialManager.IsTutorialStage
            || board.currentBingoSize != BingoSize.Size3x3
            || Count is not (Second or Cursed)
        )
            return;
        board.UnlockSlot(Count - 1);
        if (Count == Cursed)
            board.Curses.CurseSlot(Count - 1);
    }

    /// <summary>Call it when the last blessing wasn't laid after all.</summary>
    public void TakeBack() => Count--;
}
