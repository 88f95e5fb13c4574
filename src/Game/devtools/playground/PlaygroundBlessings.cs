using Engine;

/// <summary>
/// O offers a blessing that is laid by hand. G gives the hero one and lays it anywhere, V lays one elsewhere, T takes
/// one away.
/// </summary>
public sealed class PlaygroundBlessings : Tryout
{
    // The seed is fixed, so a demo shows the same slots each time.
    readonly SeededChance _chance = new(215);

    static Player? Hero => GameManager.Instance.ActivePlayer is { IsDie: false } hero ? hero : null;
    static BingoManager Board => BingoManager.Instance;

    protected override void Created()
    {
        On("offer blessing", Key.O, () => Hero?.currentPlayerBlesses.AddBless(Draw()));
        On("give blessing", Key.G, Give);
        On("move blessing", Key.V, Move);
        On("take blessing", Key.T, Take);
        if (!Board.GetCursedSlots().Contains(true))
            Board.Curses.InitializeCursedSlots([1, 3, 8]);
    }

    void Give()
    {
        if (Hero is not { } hero)
            return;
        BlessInstance blessing = Draw();
        Try(
            slot =>
            {
                BlessInstance?[,] now = Board.GetCurrentBoardState();
                now.Put(slot, blessing);
                BlessManager.Instance.ConfirmBlessingPlacement(hero, blessing, null, now);
                Board.Curses.ResolveCursedSlotsWithBlessings();
            },
            isTaken: false
        );
    }

    BlessInstance Draw()
    {
        var blessing = new BlessInstance(_chance.Pick([.. Game.Of<Content>().All<Bless>()]), 1);
        // Some match all others, so that lines come soon whatever is given.
        if (_chance.Next(0, 3) == 0)
            blessing.ConvertToOblivion();
        return blessing;
    }

    void Take() =>
        Try(
            slot =>
            {
                (int x, int y) = CellOf(slot);
                Board.RemoveBlessingFromBoard(x, y);
            },
            isTaken: true
        );

    void Move() =>
        Try(
            from =>
                Try(
                    to =>
                    {
                        (int fromX, int fromY) = CellOf(from);
                        (int toX, int toY) = CellOf(to);
                        Board.MoveBlessing(fromX, fromY, toX, toY);
                    },
                    isTaken: false
                ),
            isTaken: true
        );

    static (int X, int Y) CellOf(int slot) => (slot % Board.BoardDimension, slot / Board.BoardDimension);

    /// <summary>
    /// Calls `change` with a random slot that holds a blessing, or with an empty one. If there is none, nothing
    /// happens.
    /// </summary>
    void Try(Action<int> change, bool isTaken)
    {
        BlessInstance?[,] now = Board.GetCurrentBoardState();
        int[] slots = [.. Enumerable.Range(0, Board.TotalSlots).Where(slot => now.At(slot) is not null == isTaken)];
        if (slots.Length > 0)
            change(_chance.Pick(slots));
    }
}
