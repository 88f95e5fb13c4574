/// <summary>
/// Takes what he has bought for his next run along when he goes from one place to another within this game.
/// </summary>
public static class ReadyWithinGame
{
    /// <summary>
    /// Called when <see cref="ReadyThings.Merge"/> has changed the run that goes on here. Brings the same to all other
    /// places where this game looks for it.
    /// </summary>
    /// <param name="kept">The run as the file has it.</param>
    public static void Spread(ActiveRunData kept, SaveLoadDataManager save)
    {
        ActiveRunData played = save.ActiveRun;
        // Of a run that can't go on after a break, the file gets a copy. That is dropped on the way home, and what lies
        // ready would be gone with it.
        if (kept != played)
        {
            // That copy is older than what bosses have brought since.
            GainsMerge.MergeOfBosses(played.progress, kept.progress, save.Local);
            Copy(kept, played);
        }
        // If he plays another mode, he comes back to the camp as he has left it.
        if (GameManager.Instance.Home.LeftBehind is not { } camp)
            return;
        ReadyInventory.Copy(ReadyInventory.Of(kept), camp.inventory);
        // Stones lie on the board, and not in the inventory. The way home lays those that the save still has there.
        if (kept.progress.campHubBingoPlacement is not null)
            camp.player.ownedBlessings.RemoveAll(CampBoard.IsStoneOfResonance);
    }

    /// <summary>Called when a new stay in the camp begins.</summary>
    public static void TakeHome(SaveLoadDataManager save)
    {
        ActiveRunData run = save.ActiveRun;
        if (ReadyInventory.IsEmpty(run.boughtForLater))
            return;
        ReadyInventory.Copy(run.boughtForLater, run.inventory);
        run.boughtForLater = new();
        save.SyncRuntimeRunCurrencyFromActiveRun();
    }

    /// <summary>
    /// Called when a run is undone, and its price comes back. The water and the stones that Hazel has sold him for it
    /// lie ready again, since the board on which he had used them is gone.
    /// </summary>
    public static void TakeBack(ActiveRunData run)
    {
        RunInventory goods = run.inventory;
        goods.karmaShopPendingResonanceStones = BoughtStones.Count(goods, run);
        HolyWater.Pour(goods, HolyWater.BoughtIn(goods), lifted: 0);
    }

    /// <summary>
    /// Called when the player leaves the camp for an old run of another mode. The save then holds only that run, and he
    /// may have been to Hazel since it was left.
    /// </summary>
    public static void TakeAlong(ActiveRunData camp, ActiveRunData run) => Copy(camp, run);

    /// <summary>Makes all that lies ready the same in another record of the same game.</summary>
    static void Copy(ActiveRunData from, ActiveRunData to)
    {
        foreach (ReadyThing thing in ReadyThing.AllIn(from, to).ToArray())
            thing.CopyWithinGame(from, to);
        // Blessings from bosses wait there, too, and perhaps he wasn't told of them yet.
        to.progress.pendingCampPriorityBlessItemIds = [.. from.progress.pendingCampPriorityBlessItemIds];
        to.progress.pendingCampBossBlessingUnlockNotificationItemIds =
        [
            .. from.progress.pendingCampBossBlessingUnlockNotificationItemIds,
        ];
    }
}
