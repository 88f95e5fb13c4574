/// <summary>The two boards of a save. Files can hold boards of any length, and slots are used by their index.</summary>
public static class SavedBoards
{
    public static void Load(SaveLoadDataManager.RunRuntime live, PlayerSave player)
    {
        (live.bingo, live.cursedSlots) = (Large(player.bingoBoard), Large(player.cursedSlots));
        (live.bingo3x3, live.cursedSlots3x3) = (Small(player.bingoBoard3x3), Small(player.cursedSlots3x3));
    }

    public static void Keep(SaveLoadDataManager.RunRuntime live, PlayerSave player)
    {
        player.bingoSize = live.bingoSize;
        (player.bingoBoard, player.cursedSlots) = (Large(live.bingo), Large(live.cursedSlots));
        (player.bingoBoard3x3, player.cursedSlots3x3) = (Small(live.bingo3x3), Small(live.cursedSlots3x3));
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
            live.bingoSize = larger > 0 ? BoardSize.Large : BoardSize.Small;
        else
            live.bingoSize = BoardSize.Of(live.bingoSize);
    }

    /// <summary>Of two saves that are merged, the camp of this device stays as its player has laid it out.</summary>
    public static void KeepCamp(PlayerSave from, PlayerSave to)
    {
        if (from is { ownedBlessings.Count: 0, acquiredKarmaCards.Count: 0 } && AllFilled(from) + AllCursed(from) == 0)
            return;
        to.ownedBlessings = [.. from.ownedBlessings];
        to.acquiredKarmaCards = [.. from.acquiredKarmaCards];
        to.bingoSize = from.bingoSize;
        (to.bingoBoard, to.cursedSlots) = (Large(from.bingoBoard), Large(from.cursedSlots));
        (to.bingoBoard3x3, to.cursedSlots3x3) = (Small(from.bingoBoard3x3), Small(from.cursedSlots3x3));
    }

    /// <summary>A copy that is as large as that board.</summary>
    public static T[] Large<T>(T[] saved) => Fit(saved, BoardSize.LargeSlots);

    /// <inheritdoc cref="Large"/>
    public static T[] Small<T>(T[] saved) => Fit(saved, BoardSize.SmallSlots);

    public static int Filled(string?[] slots) => slots.Count(slot => !string.IsNullOrEmpty(slot));

    static int Cursed(bool[] slots) => slots.Count(slot => slot);

    static int AllFilled(PlayerSave player) => Filled(player.bingoBoard) + Filled(player.bingoBoard3x3);

    static int AllCursed(PlayerSave player) => Cursed(player.cursedSlots) + Cursed(player.cursedSlots3x3);

    static T[] Fit<T>(T[] saved, int slots)
    {
        var board = new T[slots];
        saved.AsSpan(0, Math.Min(slots, saved.Length)).CopyTo(board);
        return board;
    }
}
