/// <summary>The two boards of a save. Files can hold boards of any length, and slots are used by their index.</summary>
public static class SavedBoards
{
    public static void Load(SaveLoadDataManager.RunRuntime live, PlayerSave player)
    {
        (live.bingo, live.cursedSlots) = (Fit(player.bingoBoard, 16), Fit(player.cursedSlots, 16));
        (live.bingo3x3, live.cursedSlots3x3) = (Fit(player.bingoBoard3x3, 9), Fit(player.cursedSlots3x3, 9));
    }

    public static void Keep(SaveLoadDataManager.RunRuntime live, PlayerSave player)
    {
        player.bingoSize = live.bingoSize;
        (player.bingoBoard, player.cursedSlots) = (Fit(live.bingo, 16), Fit(live.cursedSlots, 16));
        (player.bingoBoard3x3, player.cursedSlots3x3) = (Fit(live.bingo3x3, 9), Fit(live.cursedSlots3x3, 9));
    }

    /// <summary>
    /// The board that is filled is the one that is played on; with both empty, the one with more curses.
    /// </summary>
    public static void ChooseSize(SaveLoadDataManager.RunRuntime live)
    {
        int larger = Filled(live.bingo).CompareTo(Filled(live.bingo3x3));
        if (larger == 0 && Filled(live.bingo) == 0)
            larger = Cursed(live.cursedSlots).CompareTo(Cursed(live.cursedSlots3x3));
        if (larger != 0)
            live.bingoSize = larger > 0 ? 4 : 3;
        else if (live.bingoSize != 4)
            live.bingoSize = 3;
    }

    /// <summary>Of two saves that are merged, the camp of this device stays as its player has laid it out.</summary>
    public static void KeepCamp(PlayerSave from, PlayerSave to)
    {
        if (from is { ownedBlessings.Count: 0, acquiredKarmaCards.Count: 0 } && AllFilled(from) + AllCursed(from) == 0)
            return;
        (to.ownedBlessings, to.acquiredKarmaCards, to.bingoSize) = (
            [.. from.ownedBlessings],
            [.. from.acquiredKarmaCards],
            from.bingoSize
        );
        (to.bingoBoard, to.cursedSlots) = (Fit(from.bingoBoard, 16), Fit(from.cursedSlots, 16));
        (to.bingoBoard3x3, to.cursedSlots3x3) = (Fit(from.bingoBoard3x3, 9), Fit(from.cursedSlots3x3, 9));
    }

    /// <summary>A copy with exactly so many slots.</summary>
    public static T[] Fit<T>(T[]? saved, int slots)
    {
        var board = new T[slots];
        saved?.AsSpan(0, Math.Min(slots, saved.Length)).CopyTo(board);
        return board;
    }

    public static int Filled(string?[] slots) => slots.Count(slot => !string.IsNullOrEmpty(slot));

    static int Cursed(bool[] slots) => slots.Count(slot => slot);

    static int AllFilled(PlayerSave player) => Filled(player.bingoBoard) + Filled(player.bingoBoard3x3);

    static int AllCursed(PlayerSave player) => Cursed(player.cursedSlots) + Cursed(player.cursedSlots3x3);
}
