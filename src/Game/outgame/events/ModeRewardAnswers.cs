/*
 * Copies what the server's answer to a reward claim says into the local purse and account data.
 * Take starts a balance sync, applies the count of ad entries where it concerns the attempt, and
 * then lets TryTake write levels and clears into the save's Server data. The classic mode goes on
 * to TryTakeClassic, which also hands over the best floor and the paid checkpoints. At the end
 * Take asks for a save of the account.
 */
using Engine;

/// <summary>How far the account came in the special modes, as the server tells it with each reward.</summary>
static class ModeRewardAnswers
{
    public static void Take(EventAttemptPendingStore.PendingEventAttempt attempt, RunClaimEventRewardResponse answer)
    {
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        // Nothing waits for this task: the steps below run while the balances may still be on
        // their way.
        purse.SyncBalancesAsync(silent: true).Watch("reading the purse");
        // The count matters only if the claim used up an ad slot and the attempt has
        // useServerEntryRefundV2 set.
        if (answer.entryDailyAdSlotConsumed && attempt.useServerEntryRefundV2)
        {
            if (
                !purse.ApplyAuthoritativeEventModeAdEntryCount(
                    string.IsNullOrEmpty(answer.mode) ? attempt.mode : answer.mode,
                    answer.dailyEventModeAdEntryCountAfter
                )
            )
                Log.Warning(
                    $"[EventMode][X4][EntryRefundV2] claim slot cache apply rejected mode={answer.mode} "
                        + $"count={answer.dailyEventModeAdEntryCountAfter}"
                );
            // The keys are read again even when the count was rejected, since the warning doesn't
            // end the method.
            purse.RefreshKeysFromCloudAsync(showLoading: false).Watch("reading the keys");
        }
        // A name that isn't a mode ends the method before progress and save, but after the purse
        // was dealt with.
        if (!Enum.TryParse(string.IsNullOrEmpty(answer.mode) ? attempt.mode : answer.mode, out GameModeType mode))
            return;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        // An answer with level 0 or less falls back to the attempt's level. Only the classic mode
        // uses it.
        if (!TryTake(mode, answer.level > 0 ? answer.level : attempt.level, answer))
            Log.Warning($"[EventMode] the claim tells no progress. mode={mode}");
        save.SaveAccountSoon();
    }

    /// <summary>What isn't told is below 0, or below 1 for levels. False when nothing is.</summary>
    static bool TryTake(GameModeType mode, int level, RunClaimEventRewardResponse answer)
    {
        ServerAuthorityData server = SaveLoadDataManager.Instance.Server;
        switch (mode)
        {
            case GameModeType.Stardust:
                // The two numbers are independent. Level 5 with clears of -1 changes the level
                // alone and still counts as told. Unlike in the other modes, nothing caps them
                // here.
                if (answer.progressStardustLevelAfter >= 1)
                    server.stardustLevel = answer.progressStardustLevelAfter;
                if (answer.progressHighestStardustAfter >= 0)
                    server.highestStardustCleared = answer.progressHighestStardustAfter;
                return answer is { progressStardustLevelAfter: >= 1 } or { progressHighestStardustAfter: >= 0 };
            case GameModeType.GoldenGhoul:
                bool isCleared = answer.progressHighestGoldenGhoulAfter >= 0;
                if (isCleared)
                    server.highestGoldenGhoulCleared = Math.Min(
                        answer.progressHighestGoldenGhoulAfter,
                        EventModeData.GoldenGhoulMaxLevel
                    );
                // A told level wins. Otherwise it follows from the clears, which must be stored by
                // now because the helper reads them from server. Clears of 3 and a told level of 0
                // give level 4, if the mode has that many.
                if (answer.progressGoldenGhoulRewardLevelAfter >= 1)
                    server.goldenGhoulRewardLevel = Math.Min(
                        answer.progressGoldenGhoulRewardLevelAfter,
                        EventModeData.GoldenGhoulMaxLevel
                    );
                else if (isCleared)
                    server.goldenGhoulRewardLevel = EventModeData.GetGoldenGhoulMaxChallengeLevelFromClears(server);
                return isCleared || answer.progressGoldenGhoulRewardLevelAfter >= 1;
            case GameModeType.Classic:
                return TryTakeClassic(level, answer);
            default:
                return false;
        }
    }

    static bool TryTakeClassic(int level, RunClaimEventRewardResponse answer)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        ServerAuthorityData server = save.Server;
        bool isCleared = answer.progressHighestClassicAfter >= 0;
        // The answer replaces the kept number even when it is lower; only the mode's highest level
        // limits it.
        if (isCleared)
            server.highestClassicChallengeCleared = Math.Min(
                answer.progressHighestClassicAfter,
                EventModeData.ClassicMaxLevel
            );
        if (answer.progressClassicChallengeLevelAfter >= 1)
            server.classicChallengeLevel = Math.Min(
                answer.progressClassicChallengeLevelAfter,
                EventModeData.ClassicMaxLevel
            );
        else if (isCleared)
            server.classicChallengeLevel = EventModeData.GetClassicMaxChallengeLevelFromClears(server);
        // Both numbers belong to one challenge level, whereas the clears above count for the whole
        // mode.
        save.RecordChallengeBestFloor(level, answer.progressChallengeBestFloorAfter);
        save.ApplyClassicCheckpointClaimedThrough(level, answer.progressClassicCheckpointClaimedThroughAfter);
        // A best floor or checkpoint of 0 doesn't count as told, but clears of 0 do.
        return isCleared
            || answer
                is { progressClassicChallengeLevelAfter: >= 1 }
                    or { progressChallengeBestFloorAfter: >= 1 }
                    or { progressClassicCheckpointClaimedThroughAfter: >= 1 };
    }
}
