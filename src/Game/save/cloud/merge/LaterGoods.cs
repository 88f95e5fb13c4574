/// <summary>
/// What the player has bought for his next run, when a run of another device comes into the place of his camp. That run
/// uses up only its own goods. These wait beside it, and lie ready when it is over.
/// </summary>
static class LaterGoods
{
    /// <summary>
    /// Brings the goods along if one of both saves stands in a run. Between two camps
    /// <see cref="CampMerge.KeepPrepared"/> does so.
    /// </summary>
    public static void Keep(ActiveRunData from, ActiveRunData to, CampFacts camp)
    {
        if (!from.runInProgress && !to.runInProgress)
            return;
        // Blessings that were paid for wait during a run, too.
        if (!from.runInProgress && camp.BringsBlessings)
            CampMerge.KeepPaid(from.progress, to.progress);
        RunInventory goods = from.runInProgress ? Waiting(from, camp) : Pack(from, camp);
        if (BoughtGoods.AreNone(goods))
            return;
        // Other modes use up nothing of what lies ready.
        if (to is { runInProgress: true, progress.gameMode: GameModeType.Normal })
            to.boughtForLater = goods;
        else
            CampMerge.KeepBought(goods, to.inventory);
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

    static RunInventory Waiting(ActiveRunData run, CampFacts facts) => facts.BringsGoods ? run.boughtForLater : new();

    /// <summary>
    /// The board of this camp is lost. So the next one gets its stones once more, and as many curses are lifted there.
    /// </summary>
    static RunInventory Pack(ActiveRunData camp, CampFacts facts)
    {
        var goods = new RunInventory();
        if (facts.BringsGoods)
            CampMerge.KeepBought(camp.inventory, goods);
        goods.karmaShopPendingCurseRemovals += goods.karmaShopSessionCursesRemovedCount;
        goods.karmaShopSessionCursesRemovedCount = 0;
        if (facts.HadRun)
            goods.karmaShopPendingResonanceStones += camp.player.ownedBlessings.Count(CampBoard.IsStoneOfResonance);
        return goods;
    }
}
