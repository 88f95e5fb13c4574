/// <summary>
/// What the player has bought for his next run. In the camp it lies in his inventory. But until he is home from a normal
/// run, that holds what this run uses up. Goods for the next one may come from another device meanwhile, and wait beside
/// it.
/// </summary>
static class ReadyGoods
{
    /// <summary>The record in which they lie, wherever he is.</summary>
    public static RunInventory Of(ActiveRunData run) => IsAway(run) ? run.boughtForLater : run.inventory;

    /// <summary>
    /// Whether nothing is known but what a run uses up now. That says nothing of the goods for the next one.
    /// </summary>
    public static bool AreInUse(ActiveRunData run) => IsAway(run) && BoughtGoods.AreNone(run.boughtForLater);

    /// <summary>Brings along what was bought, from any place on one device to any place on the other.</summary>
    public static void Merge(ActiveRunData from, ActiveRunData to, CampFacts camp)
    {
        if (camp.BringsGoods && !AreInUse(from))
            CampMerge.KeepBought(Of(from), Of(to));
        if (camp.BringsBlessings)
            CampMerge.KeepPaid(from.progress, to.progress);
        if (CampMerge.IsCamp(from) && !CampMerge.IsCamp(to))
            ReplaceBoard(from, Of(to), camp);
    }

    /// <summary>Called when the save here stays, and the other device may have used up what waits in it.</summary>
    public static void DropUsed(ActiveRunData run, CampFacts camp)
    {
        if (camp.AreGoodsUsedThere)
            run.boughtForLater = new();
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

    /// <summary>Other modes use up nothing of what lies ready.</summary>
    static bool IsAway(ActiveRunData run) => run.progress.gameMode == GameModeType.Normal && !CampMerge.IsCamp(run);

    /// <summary>
    /// The board of this camp is lost. So the next one gets its stones once more, and as many curses are lifted there.
    /// </summary>
    static void ReplaceBoard(ActiveRunData lost, RunInventory goods, CampFacts camp)
    {
        if (camp.HadRun)
            goods.karmaShopPendingResonanceStones += lost.player.ownedBlessings.Count(CampBoard.IsStoneOfResonance);
        if (!camp.BringsGoods)
            return;
        goods.karmaShopPendingCurseRemovals += goods.karmaShopSessionCursesRemovedCount;
        goods.karmaShopSessionCursesRemovedCount = 0;
    }
}
