using Engine;

/// <summary>Takes over the player's progress in the special modes, which the server tells with each reward.</summary>
static class ModeRewardAnswers
{
    public static void Take(EventAttemptPendingStore.PendingEventAttempt attempt, RunClaimEventRewardResponse answer)
    {
        string modeName = string.IsNullOrEmpty(answer.mode) ? attempt.mode : answer.mode;
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        purse.SyncBalancesAsync(silent: true).Watch("reading the purse");
        if (answer.entryDailyAdSlotConsumed && attempt.ServerTakesPrice)
        {
            if (!purse.ApplyAuthoritativeEventModeAdEntryCount(modeName, answer.dailyEventModeAdEntryCountAfter))
                Log.Warning(
                    $"[EventMode][X4][EntryRefundV2] claim slot cache apply rejected mode={answer.mode} "
                        + $"count={answer.dailyEventModeAdEntryCountAfter}"
                );
            purse.RefreshKeysFromCloudAsync(showLoading: false).Watch("reading the keys");
        }
        if (!Enum.TryParse(modeName, out GameModeType mode))
            return;
        if (!TryTake(mode, answer.level > 0 ? answer.level : attempt.level, answer))
            Log.Warning($"[EventMode] the claim tells no progress. mode={mode}");
        SaveLoadDataManager.Instance.SaveAccountSoon();
    }

    /// <summary>False when the answer tells no progress.</summary>
    static bool TryTake(GameModeType mode, int level, RunClaimEventRewardResponse answer)
    {
        if (SpecialMode.Of(mode) is not LevelMode won)
            return false;
        ToldLevels told = won.Read(answer);
        won.Take(told, static (_, there) => there);
        bool isTold = told != default;
        if (mode == GameModeType.Classic)
            isTold |= TryTakeFloors(level, answer);
        return isTold;
    }

    /// <summary>The challenge also counts single floors.</summary>
    static bool TryTakeFloors(int level, RunClaimEventRewardResponse answer)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.RecordChallengeBestFloor(level, answer.progressChallengeBestFloorAfter);
        save.ApplyClassicCheckpointClaimedThrough(level, answer.progressClassicCheckpointClaimedThroughAfter);
        return answer
            is { progressChallengeBestFloorAfter: >= 1 }
                or { progressClassicCheckpointClaimedThroughAfter: >= 1 };
    }
}
