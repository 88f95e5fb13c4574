/// <summary>
/// Copies the small and the large board of a save. Files can hold boards of any length, so each copy is made as long as
/// its board must be.
/// </summary>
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
    /// Chooses the size of the board for a run: that of the board with more blessings, or with more curses if both are
    /// empty.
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

    /// <summary>Copies the board of the camp from one save into another when both are merged.</summary>
    public static void KeepCamp(ActiveRunData fromCamp, ActiveRunData toCamp)
    {
        (PlayerSave from, PlayerSave to) = (fromCamp.player, toCamp.player);
        if (from is { ownedBlessings.Count: 0, acquiredKarmaCards.Count: 0 } && AllFilled(from) + AllCursed(from) == 0)
            return;
        // Otherwise the camp would lay the stones of the replaced board onto this one.
        toCamp.progress.campHubBingoPlacement = null;
        to.ownedBlessings = [.. from.ownedBlessings];
        to.acquiredKarmaCards = [.. from.acquiredKarmaCards];
        to.bingoSize = from.bingoSize;
        (to.bingoBoard, to.cursedSlots) = (Large(from.bingoBoard), Large(from.cursedSlots));
        (to.bingoBoard3x3, to.cursedSlots3x3) = (Small(from.bingoBoard3x3), Small(from.cursedSlots3x3));
    }

    /// <summary>A copy that is as long as this board must be.</summary>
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
