/// <summary>
/// The board of the camp, with which the next run begins. When the game is started again in the camp, only resonance
/// stones keep their places, and the curses with which the stay began come back, except those that were lifted for
/// good.
/// </summary>
public sealed class CampBoard(SaveLoadDataManager save)
{
    ProgressSave Progress => save.Progress;
    bool BeganLarge => Progress.campRunStartBingoSize == BoardSize.Large;

    /// <summary>The curses with which this stay in the camp began. A copy, as long as that board.</summary>
    bool[] CursesAtStart =>
        BeganLarge
            ? SavedBoards.Large(Progress.campRunStartCursedSlots4x4)
            : SavedBoards.Small(Progress.campRunStartCursedSlots3x3);

    /// <inheritdoc cref="BlessInstance.IsResonanceStone"/>
    public static bool IsStoneOfResonance(BlessSaveData blessing) =>
        BlessInstance.IsResonanceStone(blessing.itemId, blessing.fromKarmaShopResonanceGrant);

    public void Keep()
    {
        PlayerSave player = save.Player1;
        Progress.campHubBingoPlacement = new()
        {
            bingoSize = BoardSize.Of(player.bingoSize),
            bingoBoard = SavedBoards.Large(player.bingoBoard),
            cursedSlots = SavedBoards.Large(player.cursedSlots),
            bingoBoard3x3 = SavedBoards.Small(player.bingoBoard3x3),
            cursedSlots3x3 = SavedBoards.Small(player.cursedSlots3x3),
            resonanceBlessings = BlessSaveDataUtility.CloneList(player.ownedBlessings.FindAll(IsStoneOfResonance)),
            campBlessSeed = Progress.campBlessSeed,
            campTempleBlessingConsumedThisCycle = Progress.campTempleBlessingConsumedThisCycle,
        };
    }

    public void LoadTempleCycle()
    {
        if (Progress.campHubBingoPlacement is not { } kept)
            return;
        if (kept.campBlessSeed != 0)
            Progress.campBlessSeed = kept.campBlessSeed;
        Progress.campTempleBlessingConsumedThisCycle = kept.campTempleBlessingConsumedThisCycle;
    }

    public void LoadInto(PlayerSave player)
    {
        LoadTempleCycle();
        if (
            Progress.campHubBingoPlacement is not { } kept
            || !kept.resonanceBlessings.Exists(blessing => !string.IsNullOrEmpty(blessing.instanceId))
        )
            return;
        player.bingoSize = BoardSize.Of(kept.bingoSize);
        player.bingoBoard = SavedBoards.Large(kept.bingoBoard);
        player.cursedSlots = SavedBoards.Large(kept.cursedSlots);
        player.bingoBoard3x3 = SavedBoards.Small(kept.bingoBoard3x3);
        player.cursedSlots3x3 = SavedBoards.Small(kept.cursedSlots3x3);
        player.ownedBlessings.RemoveAll(IsStoneOfResonance);
        player.ownedBlessings.AddRange(BlessSaveDataUtility.CloneList(kept.resonanceBlessings));
    }

    /// <summary>
    /// Remembers the present curses as those with which this stay in the camp began. Does so only once for each stay.
    /// </summary>
    public void KeepCurses()
    {
        bool wereKept = Progress.campRunStartBlessSeed == Progress.campBlessSeed;
        if (wereKept)
            return;
        Progress.campRunStartBlessSeed = Progress.campBlessSeed;
        Progress.campCurseRevealShownThisCycle = false;
        Progress.campRunStartBingoSize = BoardSize.Of(save.Runtime.bingoSize);
        Progress.campRunStartCursedSlots4x4 = SavedBoards.Large(save.Runtime.cursedSlots);
        Progress.campRunStartCursedSlots3x3 = SavedBoards.Small(save.Runtime.cursedSlots3x3);
    }

    /// <summary>The player has seen which curses were lifted for this stay.</summary>
    public void MarkCurseRevealShown()
    {
        Progress.campCurseRevealShownThisCycle = true;
        save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: false);
    }

    /// <summary>Call this when the curse of a slot was lifted for good, so that it doesn't come back.</summary>
    public void ForgetCurse(int slot)
    {
        bool[] cursed = CursesAtStart;
        if (Progress.campRunStartBlessSeed <= 0 || slot >= cursed.Length)
            return;
        cursed[slot] = false;
        if (BeganLarge)
            Progress.campRunStartCursedSlots4x4 = cursed;
        else
            Progress.campRunStartCursedSlots3x3 = cursed;
    }

    /// <summary>
    /// Called when the game is started again in the camp. The temple then offers a blessing again: the one that it has
    /// given, even if that was unlocked just then and waits no more.
    /// </summary>
    public void BeginAnew()
    {
        PlayerSave player = save.Player1;
        save.CampPriorities.TakeBackGiven();
        player.ownedBlessings =
        [
            .. player
                .ownedBlessings.Where(blessing =>
                    !string.IsNullOrEmpty(blessing.instanceId) && IsStoneOfResonance(blessing)
                )
                .DistinctBy(blessing => blessing.instanceId),
        ];
        player.bingoBoard = SavedBoards.Large(player.bingoBoard);
        player.cursedSlots = SavedBoards.Large(player.cursedSlots);
        player.bingoBoard3x3 = SavedBoards.Small(player.bingoBoard3x3);
        player.cursedSlots3x3 = SavedBoards.Small(player.cursedSlots3x3);
        List<int> large = Clear(player.bingoBoard, player.ownedBlessings),
            small = Clear(player.bingoBoard3x3, player.ownedBlessings);
        PutCursesBack(player, large, small);
        if (Progress.campRunStartBlessSeed > 0)
            Progress.campBlessSeed = Progress.campRunStartBlessSeed;
        Progress.campTempleBlessingConsumedThisCycle = false;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    /// <param name="large">The slots of each board that have lost a blessing.</param>
    void PutCursesBack(PlayerSave player, List<int> large, List<int> small)
    {
        bool wasCursed = CursesAtStart.Contains(true);
        if (wasCursed && Progress.campRunStartBlessSeed > 0)
        {
            if (BeganLarge)
                player.cursedSlots = CursesAtStart;
            else
                player.cursedSlots3x3 = CursesAtStart;
        }
        // Without known curses of the start, the slots of removed blessings are cursed again: those may have broken a
        // curse. If no curse is left at all, every one was lifted for good.
        else if (wasCursed || player.cursedSlots.Contains(true) || player.cursedSlots3x3.Contains(true))
        {
            foreach (int slot in large)
                player.cursedSlots[slot] = true;
            foreach (int slot in small)
                player.cursedSlots3x3[slot] = true;
        }
    }

    /// <summary>Empties all slots whose blessing isn't kept, and returns their numbers.</summary>
    static List<int> Clear(string?[] board, List<BlessSaveData> kept)
    {
        List<int> cleared =
        [
            .. Enumerable
                .Range(0, board.Length)
                .Where(slot =>
                    !string.IsNullOrEmpty(board[slot]) && !kept.Exists(blessing => blessing.instanceId == board[slot])
                ),
        ];
        foreach (int slot in cleared)
            board[slot] = null;
        return cleared;
    }
}
