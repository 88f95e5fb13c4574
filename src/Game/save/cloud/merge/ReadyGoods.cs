/// <summary>
/// What the player has bought for his next run. In the camp it lies in his inventory, and also while he plays another
/// mode, since that uses up nothing. But until he is home from a normal run, the inventory holds what this run uses up.
/// Goods for the next one may come from another device meanwhile, and wait beside it.
/// </summary>
public static class ReadyGoods
{
    /// <summary>The record in which they lie, wherever he is.</summary>
    public static RunInventory Of(ActiveRunData run) => IsAway(run) ? run.boughtForLater : run.inventory;

    /// <summary>
    /// Whether nothing is known but what a run uses up now. That says nothing of the goods for the next one.
    /// </summary>
    public static bool AreInUse(ActiveRunData run) => IsAway(run) && AreNone(run.boughtForLater);

    /// <summary>
    /// How many stones of resonance belong to these goods of a run, also if they lie on the board already.
    /// </summary>
    public static int StonesAmong(RunInventory goods, ActiveRunData run) =>
        goods.karmaShopPendingResonanceStones
        + (goods == run.inventory ? BoardBeside(run).Count(CampBoard.IsStoneOfResonance) : 0);

    /// <summary>
    /// Adds to the save that goes on what the other one has for the next run, and takes away what was used up there. It
    /// is the same whichever of them that is, and wherever he is on either device.
    /// </summary>
    /// <param name="goesOn">One of both. What the other one has is lost otherwise.</param>
    public static void Merge(ActiveRunData here, ActiveRunData there, ActiveRunData goesOn, CampFacts camp)
    {
        bool isHere = goesOn == here;
        ActiveRunData other = isHere ? there : here;
        (CampSide own, CampSide others) = isHere ? (camp.Here, camp.There) : (camp.There, camp.Here);
        if (IsReplaced(own.Goods, others.Goods, isHere))
            TakeGoods(other, goesOn);
        if (IsReplaced(own.Stones, others.Stones, isHere))
            TakeStones(other, goesOn);
        // Those that both devices have had wait until he has laid them on either.
        IEnumerable<int> unlaid = own.NewBlessings.Union(other.progress.paidCampPriorityBlessItemIds);
        ProgressSave progress = goesOn.progress;
        CampMerge.KeepPaid(
            [.. progress.paidCampPriorityBlessItemIds.Intersect(unlaid).Union(others.NewBlessings)],
            progress
        );
    }

    /// <summary>
    /// Whether the save that goes on gives up its own for what the other one has. New goods count before all others,
    /// and those that both have had only until either has used them up.
    /// </summary>
    /// <param name="isHere">
    /// Whether the save of this device goes on. If both have new goods, those here count, since he is here now.
    /// </param>
    public static bool IsReplaced(Goods own, Goods others, bool isHere) =>
        others == Goods.New ? own != Goods.New || !isHere : own == Goods.Shared && others == Goods.None;

    /// <summary>
    /// Called when <see cref="Merge"/> has changed the run that goes on here. Brings the same to all other places where
    /// this game looks for it.
    /// </summary>
    /// <param name="kept">The run as the file has it.</param>
    public static void Spread(ActiveRunData kept, SaveLoadDataManager save)
    {
        ActiveRunData played = save.ActiveRun;
        // Of a run that can't go on after a break, the file gets a copy. That is dropped on the way home, and what lies
        // ready would be gone with it.
        if (kept != played)
            Copy(kept, played);
        // If he plays another mode, he comes back to the camp as he has left it.
        if (GameManager.Instance.Home.LeftBehind is not { } camp)
            return;
        CampMerge.KeepBought(Of(kept), camp.inventory);
        // The way home lays the stones on the board that are still there.
        if (kept.progress.campHubBingoPlacement is not null)
            camp.player.ownedBlessings.RemoveAll(CampBoard.IsStoneOfResonance);
    }

    /// <summary>Called when a new stay in the camp begins.</summary>
    public static void TakeHome(SaveLoadDataManager save)
    {
        ActiveRunData run = save.ActiveRun;
        if (AreNone(run.boughtForLater))
            return;
        CampMerge.KeepBought(run.boughtForLater, run.inventory);
        run.boughtForLater = new();
        save.SyncRuntimeRunCurrencyFromActiveRun();
    }

    /// <summary>
    /// Called when the player leaves the camp for an old run of another mode. The save then holds only that run, and he
    /// may have been to Hazel since it was left.
    /// </summary>
    public static void TakeAlong(ActiveRunData camp, ActiveRunData run)
    {
        Copy(camp, run);
        // Those from bosses wait there, too.
        run.progress.pendingCampPriorityBlessItemIds = camp.progress.pendingCampPriorityBlessItemIds;
    }

    /// <summary>Makes all that lies ready the same in another record of the same game.</summary>
    static void Copy(ActiveRunData from, ActiveRunData to)
    {
        CampMerge.KeepBought(Of(from), Of(to));
        CampMerge.KeepPaid(from.progress.paidCampPriorityBlessItemIds, to.progress);
        to.progress.campHubBingoPlacement = from.progress.campHubBingoPlacement;
    }

    /// <summary>All but the stones.</summary>
    static void TakeGoods(ActiveRunData from, ActiveRunData to)
    {
        RunInventory ready = Of(to);
        int stones = ready.karmaShopPendingResonanceStones,
            lifted = ready.karmaShopSessionCursesRemovedCount;
        CampMerge.KeepBought(Of(from), ready);
        ready.karmaShopPendingResonanceStones = stones;
        CountLifted(lifted, ready);
    }

    static void TakeStones(ActiveRunData from, ActiveRunData to)
    {
        RunInventory ready = Of(to);
        // A normal run goes on with those on its board. The save of a camp holds them twice.
        if (!IsAway(to))
        {
            BoardBeside(to).RemoveAll(CampBoard.IsStoneOfResonance);
            to.progress.campHubBingoPlacement?.resonanceBlessings.Clear();
        }
        if (CampMerge.IsCamp(from) && CampMerge.IsCamp(to))
        {
            SavedBoards.KeepCamp(from, to);
            // The curses of the replaced board would come back under the stones and destroy them.
            CampMerge.KeepCurses(from.progress, to.progress);
            CountLifted(from.inventory.karmaShopSessionCursesRemovedCount, ready);
            ready.karmaShopPendingResonanceStones = from.inventory.karmaShopPendingResonanceStones;
        }
        else
            // Nothing but a camp takes over the board of another one. So he lays them once more in the next one.
            ready.karmaShopPendingResonanceStones = StonesAmong(Of(from), from);
    }

    /// <summary>
    /// Called when goods and board come from different saves. Holy water lifts as many curses as were bought, and those
    /// that are gone from this board count. If a run has used the water up, they stay away from the next one, too:
    /// nobody knows any more where they were.
    /// </summary>
    /// <param name="lifted">How many curses are gone from this board already.</param>
    static void CountLifted(int lifted, RunInventory ready)
    {
        int bought = ready.karmaShopPendingCurseRemovals + ready.karmaShopSessionCursesRemovedCount;
        ready.karmaShopSessionCursesRemovedCount = Math.Min(lifted, bought);
        ready.karmaShopPendingCurseRemovals = bought - ready.karmaShopSessionCursesRemovedCount;
    }

    /// <summary>What lies on the board of this run or camp. During another mode, that of the camp waits.</summary>
    static List<BlessSaveData> BoardBeside(ActiveRunData run) =>
        run.progress.gameMode == GameModeType.Normal
            ? run.player.ownedBlessings
            : run.progress.campHubBingoPlacement?.resonanceBlessings ?? [];

    static bool AreNone(RunInventory goods) => Fingerprint.Of(goods) == Fingerprint.Of(new RunInventory());

    /// <summary>Whether he isn't home yet from a normal run.</summary>
    static bool IsAway(ActiveRunData run) => run.progress.gameMode == GameModeType.Normal && !CampMerge.IsCamp(run);
}
