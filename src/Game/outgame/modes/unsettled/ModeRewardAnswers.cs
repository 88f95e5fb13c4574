/*
 * Applies the answer to a claim in two stages: first the purse, the ad entry count and the keys,
 * then the level progress, which needs a mode name that can be parsed.
 */
using Engine;

/// <summary>Takes over the player's progress in the special modes, which the server tells with each reward.</summary>
static class ModeRewardAnswers
{
    public static void Take(EventAttemptPendingStore.PendingEventAttempt attempt, RunClaimEventRewardResponse answer)
    {
        string modeName = string.IsNullOrEmpty(answer.mode) ? attempt.mode : answer.mode;
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        // Not awaited, so the progress below doesn't wait for the balances.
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
        // An unknown name ends here, before progress is taken or a save is asked for.
        if (!Enum.TryParse(modeName, out GameModeType mode))
            return;
        // Without a level above 0 in the answer, the entry's own counts: 0 told and 7 entered
        // gives 7.
        int level = answer.level > 0 ? answer.level : attempt.level;
        if (SpecialMode.Of(mode) is not LevelMode won || !won.TryTake(answer, level))
            Log.Warning($"[EventMode] the claim tells no progress. mode={mode}");
        SaveLoadDataManager.Instance.SaveAccountSoon();
    }
}
