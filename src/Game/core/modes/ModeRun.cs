using Engine;
using OutGame.IAP;
using static EventAttemptPendingStore;

/// <summary>What all ends of a special mode have in common.</summary>
static class ModeRun
{
    public static bool IsSpecial(GameModeType mode) => mode is not (GameModeType.Normal or GameModeType.Tutorial);

    /// <summary>
    /// The entry for which the server pays this run; null when there is none that it pays for. A classic run without an
    /// entry gets a new one, which drops unpaid entries and asks the server.
    /// </summary>
    public static PendingEventAttempt? EnsureEntry(SaveLoadDataManager save, GameModeType mode)
    {
        if (!IsPaidByEntry(save, mode))
            return null;
        return FindEntry(save, mode) ?? (mode == GameModeType.Classic ? BeginClassicEntry() : null);
    }

    /// <summary>
    /// Called once the result stands. From then on the run can't be continued, even if the game is closed now.
    /// </summary>
    public static void Forget(GameManager game, SaveLoadDataManager save)
    {
        game.PlayClock.Fold();
        EmptyRun.ForgetIdentity(save.ActiveRun);
        save.Checkpoints.Forget();
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    /// <summary>Does nothing in other modes, which have no raid.</summary>
    public static void EndRaid()
    {
        BorderBlockadePartyRuntime.End();
        Game.Find<BorderBlockadeService>()?.ClearPendingRun();
    }

    /// <summary>Brings the hero into the camp as he has left it, with the list of modes open.</summary>
    public static void GoHome(GameManager game)
    {
        LimitedPackageCampService.NotifySpecialModeRunEnded();
        game.AbortBossCinematicsForForfeit();
        CurrencyItem.FlushPendingHiddenMineFloorLootReports();
        EndRaid();
        // An entry that nothing was won or lost with is over too.
        if (
            Find(SaveLoadDataManager.Instance.Progress.currentEventAttemptId) is
            { useServerEntryRefundV2: false, IsOwed: false } free
        )
            MarkResolved(free.attemptId);
        game.ReturnToCamp(
            restoreHubPreparation: game.Home.LeftBehind is not null,
            suppressDailyGiftAutoOpen: true,
            restoreEventModePopup: true
        );
    }

    /// <summary>
    /// Only these modes are. Waves, raids and the chapters that were added to the challenge have claims of their own,
    /// and what doesn't count isn't paid.
    /// </summary>
    static bool IsPaidByEntry(SaveLoadDataManager save, GameModeType mode) =>
        mode is GameModeType.Classic or GameModeType.GoldenGhoul or GameModeType.Stardust
        && !ChallengeChapterRuntime.IsAdditionalChapter(save.Progress.classicRun)
        && GameManager.Instance.Counts;

    /// <summary>The entry with which the run was begun; null for none.</summary>
    static PendingEventAttempt? FindEntry(SaveLoadDataManager save, GameModeType mode)
    {
        string id = save.Progress.currentEventAttemptId;
        if ((Find(id) ?? NewestOf(mode)) is { } known)
            return known;
        if (id.Length == 0)
            return null;
        // The list may have been cut, but the server remembers.
        return new()
        {
            attemptId = id,
            mode = $"{mode}",
            level = EventModeData.GetModeLevel(mode),
            rewardMultiplier = Math.Max(1, save.ActiveRun.runRewardMultiplier),
        };
    }

    static PendingEventAttempt? BeginClassicEntry() =>
        Find(
            BeginNewAttempt(
                nameof(GameModeType.Classic),
                EventModeData.GetModeLevel(GameModeType.Classic),
                rewardMultiplier: 1,
                entryCostType: "",
                entryCostAmount: 0,
                entryViaDailyAdSlot: false
            )
        );
}
