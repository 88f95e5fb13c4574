/*
 * Brings the purse and the account's mode progress in line with the server's answer to a reward
 * claim. Take settles the mode's name, starts a balance sync, applies the ad entry count where
 * needed, and passes the progress to TryTake before it asks for a save. Golden Ghoul and Classic
 * share TryTakeClears, which writes through references straight into the fields of the save's
 * Server data. Stardust has its own rules, without a cap.
 */
using Engine;

/// <summary>Takes over the player's progress in the special modes, which the server tells with each reward.</summary>
static class ModeRewardAnswers
{
    public static void Take(EventAttemptPendingStore.PendingEventAttempt attempt, RunClaimEventRewardResponse answer)
    {
        // The ad entry count and the parsing below both use this name, so an answer without a mode
        // counts for the attempt's mode in both.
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
            // Runs after a rejected count too, and isn't awaited.
            purse.RefreshKeysFromCloudAsync(showLoading: false).Watch("reading the keys");
        }
        // An unknown name leaves progress untouched and asks for no save, though the purse steps
        // above have already begun.
        if (!Enum.TryParse(modeName, out GameModeType mode))
            return;
        if (!TryTake(mode, answer.level > 0 ? answer.level : attempt.level, answer))
            Log.Warning($"[EventMode] the claim tells no progress. mode={mode}");
        // Reached after the warning as well, so the save is asked for whenever the mode is known.
        SaveLoadDataManager.Instance.SaveAccountSoon();
    }

    /// <summary>
    /// False when the answer tells no progress. Numbers that it doesn't tell are below 0, or below 1 for levels.
    /// </summary>
    static bool TryTake(GameModeType mode, int level, RunClaimEventRewardResponse answer)
    {
        ServerAuthorityData server = SaveLoadDataManager.Instance.Server;
        switch (mode)
        {
            case GameModeType.Stardust:
                if (answer.progressStardustLevelAfter >= 1)
                    server.stardustLevel = answer.progressStardustLevelAfter;
                if (answer.progressHighestStardustAfter >= 0)
                    server.highestStardustCleared = answer.progressHighestStardustAfter;
                return answer is { progressStardustLevelAfter: >= 1 } or { progressHighestStardustAfter: >= 0 };
            case GameModeType.GoldenGhoul:
                // The lambda reads the same server object that the references point into, so it
                // sees the clears that TryTakeClears has just stored.
                return TryTakeClears(
                    answer.progressHighestGoldenGhoulAfter,
                    answer.progressGoldenGhoulRewardLevelAfter,
                    EventModeData.GoldenGhoulMaxLevel,
                    ref server.highestGoldenGhoulCleared,
                    ref server.goldenGhoulRewardLevel,
                    () => EventModeData.GetGoldenGhoulMaxChallengeLevelFromClears(server)
                );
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
        // The result is kept rather than returned, because the floor and checkpoint calls below
        // must run whether or not clears were told.
        bool isTold = TryTakeClears(
            answer.progressHighestClassicAfter,
            answer.progressClassicChallengeLevelAfter,
            EventModeData.ClassicMaxLevel,
            ref server.highestClassicChallengeCleared,
            ref server.classicChallengeLevel,
            () => EventModeData.GetClassicMaxChallengeLevelFromClears(server)
        );
        save.RecordChallengeBestFloor(level, answer.progressChallengeBestFloorAfter);
        save.ApplyClassicCheckpointClaimedThrough(level, answer.progressClassicCheckpointClaimedThroughAfter);
        return isTold
            || answer
                is { progressChallengeBestFloorAfter: >= 1 }
                    or { progressClassicCheckpointClaimedThroughAfter: >= 1 };
    }

    /// <param name="byClears">The highest open level, used when the answer tells only the clears.</param>
    static bool TryTakeClears(
        int cleared,
        int level,
        int most,
        ref int keptCleared,
        ref int keptLevel,
        Func<int> byClears
    )
    {
        // This must come before the level, since byClears works from the field written here. With
        // a highest level of 10, clears of 3 and level 0 keep 3 and open level 4; clears of 12
        // keep 10 and open level 10.
        if (cleared >= 0)
            keptCleared = Math.Min(cleared, most);
        // A told level takes precedence, even if the clears would give another one.
        if (level >= 1)
            keptLevel = Math.Min(level, most);
        else if (cleared >= 0)
            keptLevel = byClears();
        // False means that both kept numbers are unchanged, as with clears of -1 and level 0.
        // Clears of 0 are an answer: they are stored and give level 1.
        return cleared >= 0 || level >= 1;
    }
}
