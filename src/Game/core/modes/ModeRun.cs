using Engine;
using OutGame.IAP;

/// <summary>What all ends of a special mode have in common.</summary>
static class ModeRun
{
    public static bool IsSpecial(GameModeType mode) => mode is not (GameModeType.Normal or GameModeType.Tutorial);

    /// <summary>
    /// The entry that the run was begun with. Null for modes that the server pays nothing for, and for developers who
    /// came without one. Where Classic has none, a new one is begun, which drops unpaid entries and asks the server.
    /// </summary>
    public static EventAttemptPendingStore.PendingEventAttempt? EnsureEntry(SaveLoadDataManager save, GameModeType mode)
    {
        if (
            mode is not (GameModeType.Classic or GameModeType.GoldenGhoul or GameModeType.Stardust)
            || ChallengeChapterRuntime.IsAdditionalChapter(save.Progress.classicRun)
            || GameManager.Instance.Jumps.Run.IsUnderWay
        )
            return null;
        string id = save.Progress.currentEventAttemptId;
        if ((EventAttemptPendingStore.Find(id) ?? EventAttemptPendingStore.NewestOf(mode)) is { } known)
            return known;
        int level = Math.Max(1, EventModeData.GetModeLevel(mode));
        // The list may have been cut, but the server remembers.
        if (id.Length > 0)
            return new()
            {
                attemptId = id,
                mode = $"{mode}",
                level = level,
                rewardMultiplier = Math.Max(1, save.ActiveRun.runRewardMultiplier),
            };
        return mode == GameModeType.Classic
            ? EventAttemptPendingStore.Find(
                EventAttemptPendingStore.BeginNewAttempt(
                    $"{mode}",
                    level,
                    rewardMultiplier: 1,
                    entryCostType: "",
                    entryCostAmount: 0,
                    entryViaDailyAdSlot: false
                )
            )
            : null;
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
            EventAttemptPendingStore.Find(SaveLoadDataManager.Instance.Progress.currentEventAttemptId) is
            { useServerEntryRefundV2: false, IsOwed: false } free
        )
            EventAttemptPendingStore.MarkResolved(free.attemptId);
        game.ReturnToCamp(
            restoreHubPreparation: game.Home.LeftBehind is not null,
            suppressDailyGiftAutoOpen: true,
            restoreEventModePopup: true
        );
    }
}
