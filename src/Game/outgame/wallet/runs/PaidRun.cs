using Engine;
using OutGame.Backend;

/// <summary>
/// What the server is told of the run that satiety is paid for. This device gives it its id and its seeds, so that it
/// can begin at once, and the server confirms them later. A special mode has none of them.
/// </summary>
sealed record PaidRun(string Id = "", long Seed = 0, long KarmaSeed = 0, int StageIndex = -1)
{
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>The satiety that was paid for a run; 0 if nothing was paid.</summary>
    public static int PriceOf(ActiveRunData run)
    {
        foreach (QueueItem item in DurableOutboundQueue.SnapshotForUid(Save.Identity.Owner))
            if (
                item.type == QueueItemType.WalletSpendSatiety
                && item.Payload<DurableOutboundQueue.WalletSpendSatietyPayload>() is { } said
                && said.clientRunId == run.runId
            )
                return said.amount;
        // The payment has left the queue. If the server has accepted it, it has also told when the run began.
        return run.runStartedAtTicks <= 0 ? 0 : RunEntry.Price * Math.Max(1, run.runRewardMultiplier);
    }

    /// <summary>
    /// Called when the server says that the run goes on: it knows only runs that were paid for. A run from another
    /// machine may have come before that machine had heard so.
    /// </summary>
    public static void Know(string runId)
    {
        ActiveRunData run = Save.Continues.Find(runId) ?? Save.ActiveRun;
        if (run.runId == runId)
            Know(run);
    }

    /// <inheritdoc cref="Know(string)"/>
    public static void Know(ActiveRunData run)
    {
        if (run.runStartedAtTicks <= 0)
            run.runStartedAtTicks = Game.Current.Clock.GetUtcNow().UtcTicks;
    }

    /// <summary>Gives an id and seeds to the run that is about to be paid for. Null if no run can begin now.</summary>
    public static PaidRun? Prepare(int hero, bool isSpecialMode, string reason)
    {
        if (isSpecialMode)
            return new();
        if (Save.CurrentGameMode != GameModeType.Normal)
            return null;
        Save.EnsureClientRunSessionForNormalRun(hero, reason);
        ActiveRunData run = Save.ActiveRun;
        // There is no id while the payment of an older release still waits for one, and no seeds in a run from before
        // there were any.
        if (run.runId.Length == 0 || run.runSeed < 1 || run.karmaRng.seed < 1)
            return null;
        run.normalStageIndex = StageManager.Instance.GetUpcomingRunStartGlobalIndex();
        return new(run.runId, run.runSeed, run.karmaRng.seed, run.normalStageIndex);
    }

    /// <summary>
    /// Called when the server has accepted the payment. Writes into the run what the server has noted about it, unless
    /// the player is in another run by now.
    /// </summary>
    /// <param name="isOfServer">
    /// Whether the server has given the run its id and its seeds, which then replace ours.
    /// </param>
    public static void Confirm(WalletSatietyResponse answer, bool isOfServer)
    {
        if (answer.runId.Length == 0)
        {
            Log.Warning(
                "[RunStart] spend_satiety succeeded for a continuable Normal run, but the response did not include "
                    + "a runId."
            );
            return;
        }
        // After a restart of the game, the run may wait for the player to decide whether he continues it.
        ActiveRunData run = Save.Continues.Find(answer.runId) ?? Save.ActiveRun;
        if (!isOfServer && !IsSame(run, answer))
        {
            // The run that was paid for may have ended before the server heard of it.
            Log.Info("[RunStart] the run that was paid for isn't the one that is played");
            return;
        }
        run.runId = answer.runId;
        run.runStartedAtTicks = answer.runStartedAtTicks;
        if (isOfServer)
        {
            run.runSeed = Math.Max(0, answer.runSeed);
            run.karmaRng = KarmaRngOf(answer);
            // With other seeds, all draws begin anew.
            run.rngEventSeq = 0;
            run.karmaOfferSnapshots = [];
        }
        else
        {
            // The player may be several floors into the run, so only missing seeds are filled in.
            if (run.runSeed < 1)
                run.runSeed = Math.Max(0, answer.runSeed);
            if (!run.karmaRng.IsIssued && answer.karmaRngSeed != 0)
                run.karmaRng = KarmaRngOf(answer);
        }
        Save.RefreshPersistedActiveRunServerSessionSnapshot("ApplySatietyServerResult");
        Save.SaveAccountSoon();
        // The run has begun before the answer, so the server may have a copy of it that knows of no payment.
        if (run.runInProgress)
            Save.Copies.WantAtOnce();
    }

    /// <summary>Empty if the server has drawn no seed for the offers of karma.</summary>
    static KarmaRngContract KarmaRngOf(WalletSatietyResponse answer) =>
        answer.karmaRngSeed == 0
            ? new()
            : new()
            {
                seed = answer.karmaRngSeed,
                catalogVersion = answer.karmaCatalogVersion,
                algorithmVersion = answer.karmaAlgorithmVersion,
                playerType = answer.karmaPlayerType,
            };

    /// <summary>Whether both mean the same run. A seed is only compared if both know it.</summary>
    static bool IsSame(ActiveRunData run, WalletSatietyResponse answer)
    {
        bool areSeedsKnown = run.runSeed >= 1 && answer.runSeed >= 1,
            areKarmaSeedsKnown = run.karmaRng.IsIssued && answer.karmaRngSeed != 0;
        return run.runId == answer.runId
            && (!areSeedsKnown || run.runSeed == answer.runSeed)
            && (!areKarmaSeedsKnown || run.karmaRng.seed == answer.karmaRngSeed);
    }
}
