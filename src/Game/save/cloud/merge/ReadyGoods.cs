/// <summary>
/// What the player has bought for his next run. In the camp it lies in his inventory, and also while he plays another
/// mode, since that uses up nothing. But until he is home from a normal run, the inventory holds what this run uses up.
/// Goods for the next one may come from another device meanwhile, and wait beside it.
/// </summary>
static class ReadyGoods
{
    /// <summary>The record in which they lie, wherever he is.</summary>
    public static RunInventory Of(ActiveRunData run) => IsAway(run) ? run.boughtForLater : run.inventory;

    /// <summary>
    /// Whether nothing is known but what a run uses up now. That says nothing of the goods for the next one.
    /// </summary>
    public static bool AreInUse(ActiveRunData run) => IsAway(run) && BoughtGoods.AreNone(run.boughtForLater);

    /// <summary>
    /// Puts what <see cref="CampFacts"/> says into the save that goes on after two have met. It is the same whichever
    /// of them that is, and wherever he is on either device.
    /// </summary>
    /// <param name="goesOn">One of both. What the other one has is lost otherwise.</param>
    public static void Merge(ActiveRunData here, ActiveRunData there, ActiveRunData goesOn, CampFacts camp)
    {
        bool isHere = goesOn == here;
        (ActiveRunData lost, CampSide ofLost) = isHere ? (there, camp.There) : (here, camp.Here);
        bool areFromLost = camp.AreGoodsFromHere != isHere;
        RunInventory ready = Of(goesOn);
        if (areFromLost)
            CampMerge.KeepBought(Of(lost), ready);
        if (ofLost.HasNewBlessing)
            CampMerge.KeepPaid(lost.progress, goesOn.progress);
        if (!CampMerge.IsCamp(lost) || CampMerge.IsCamp(goesOn))
            return;
        // No run takes over the board of a camp. So the next camp gets its stones once more, and as many curses are
        // lifted there.
        if (ofLost.HadRun)
            ready.karmaShopPendingResonanceStones += lost.player.ownedBlessings.Count(CampBoard.IsStoneOfResonance);
        if (!areFromLost)
            return;
        ready.karmaShopPendingCurseRemovals += ready.karmaShopSessionCursesRemovedCount;
        ready.karmaShopSessionCursesRemovedCount = 0;
    }

    /// <summary>Called when a new stay in the camp begins.</summary>
    public static void Take(SaveLoadDataManager save)
    {
        ActiveRunData run = save.ActiveRun;
        if (BoughtGoods.AreNone(run.boughtForLater))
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
        CampMerge.KeepBought(camp.inventory, run.inventory);
        run.progress.paidCampPriorityBlessItemIds = camp.progress.paidCampPriorityBlessItemIds;
        run.progress.pendingCampPriorityBlessItemIds = camp.progress.pendingCampPriorityBlessItemIds;
        run.progress.campHubBingoPlacement = camp.progress.campHubBingoPlacement;
    }

    static bool IsAway(ActiveRunData run) => run.progress.gameMode == GameModeType.Normal && !CampMerge.IsCamp(run);
}
