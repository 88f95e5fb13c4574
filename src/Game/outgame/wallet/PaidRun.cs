using Engine;
using OutGame.Backend;

/// <summary>The run that satiety pays for. This device names it and draws its seeds, and the server agrees.</summary>
sealed class PaidRun
{
    // These are sent to the server. A special mode has none of them.
    public string Id { get; private set; } = "";
    public long Seed { get; private set; }
    public long KarmaSeed { get; private set; }
    public int StageIndex { get; private set; } = -1;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>The satiety that a run has cost; 0 when nobody has paid for it.</summary>
    public static int PriceOf(ActiveRunData run)
    {
        foreach (QueueItem item in DurableOutboundQueue.SnapshotForUid(Save.Identity.Owner))
            if (
                item.type == QueueItemType.WalletSpendSatiety
                && item.Payload<DurableOutboundQueue.WalletSpendSatietyPayload>() is { } said
                && said.clientRunId == run.runId
            )
                return said.amount;
        // Once the server knows the run, it has a beginning.
        return run.runStartedAtTicks <= 0 ? 0 : RunEntry.Price * Math.Max(1, run.runRewardMultiplier);
    }

    /// <summary>Names the run that is about to be paid for. False when there is none.</summary>
    public bool TryPrepare(int hero, bool isSpecialMode, string reason)
    {
        Id = "";
        Seed = 0;
        KarmaSeed = 0;
        StageIndex = -1;
        if (isSpecialMode)
            return true;
        if (Save.CurrentGameMode != GameModeType.Normal)
            return false;
        Save.EnsureClientRunSessionForNormalRun(hero, reason);
        ActiveRunData run = Save.ActiveRun;
        if (string.IsNullOrEmpty(run.runId) || run.runSeed < 1 || run.karmaRng.seed < 1)
            return false;
        run.normalStageIndex = StageManager.Instance.GetUpcomingRunStartGlobalIndex();
        Id = run.runId;
        Seed = run.runSeed;
        KarmaSeed = run.karmaRng.seed;
        StageIndex = run.normalStageIndex;
        return true;
    }

    /// <summary>
    /// Writes into the run what the server has noted of it. A run that the server knows under another name or seed is
    /// left as it is.
    /// </summary>
    public void Confirm(WalletSatietyResponse answer, bool isOfServer)
    {
        if (string.IsNullOrEmpty(answer.runId))
        {
            Log.Warning(
                "[RunStart] spend_satiety succeeded for a continuable Normal run, but the response did not include "
                    + "a runId."
            );
            return;
        }
        // The run may wait for the player to say whether it goes on.
        ActiveRunData run = Save.Continues.Find(answer.runId) ?? Save.ActiveRun;
        if (!isOfServer && !IsSame(run, answer))
        {
            // The run that was paid for may have ended before the server heard of it.
            Log.Info("[RunStart] the run that was paid for isn't the one that is played");
            return;
        }
        run.runId = answer.runId;
        run.runStartedAtTicks = answer.runStartedAtTicks;
        // The answer may come floors later. Only a run with another seed begins its draws anew.
        if (isOfServer)
        {
            run.runSeed = Math.Max(0, answer.runSeed);
            run.rngEventSeq = 0;
            run.karmaOfferSnapshots = [];
        }
        else if (run.runSeed < 1)
            run.runSeed = Math.Max(0, answer.runSeed);
        if (answer.karmaRngSeed != 0 && (isOfServer || !run.karmaRng.IsIssued))
            run.karmaRng = new()
            {
                seed = answer.karmaRngSeed,
                catalogVersion = answer.karmaCatalogVersion,
                algorithmVersion = answer.karmaAlgorithmVersion,
                playerType = answer.karmaPlayerType,
            };
        else if (isOfServer)
            run.karmaRng = new();
        Save.RefreshPersistedActiveRunServerSessionSnapshot("ApplySatietyServerResult");
        Save.SaveAccountSoon();
    }

    /// <summary>Whether both mean the same run. A seed that one of the two doesn't know says nothing.</summary>
    static bool IsSame(ActiveRunData run, WalletSatietyResponse answer)
    {
        bool areSeedsKnown = run.runSeed >= 1 && answer.runSeed >= 1,
            areKarmaSeedsKnown = run.karmaRng.IsIssued && answer.karmaRngSeed != 0;
        return run.runId == answer.runId
            && (!areSeedsKnown || run.runSeed == answer.runSeed)
            && (!areKarmaSeedsKnown || run.karmaRng.seed == answer.karmaRngSeed);
    }
}
