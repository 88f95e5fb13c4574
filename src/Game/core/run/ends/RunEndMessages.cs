using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>Tells the server how a run went, in order and as soon as it can be reached.</summary>
static class RunEndMessages
{
    /// <summary>
    /// Whether the server can be asked at once. Otherwise this device gives the rewards itself and reports them later.
    /// </summary>
    public static bool IsServerThere =>
        AuthManager.Instance.IsServerSessionReady && NetConnectivity.IsPossiblyReachable;

    /// <summary>
    /// The server pays the star seeds of this run. Those of a won campaign stage it leaves to the device.
    /// </summary>
    public static bool IsPaidByServer(RunOutcome run) =>
        IsServerThere && KnownIdOf(run) is not null && !(run.IsVictory && run.Route is not null);

    /// <param name="claimed">The star seeds that it shall pay; 0 when they were given here.</param>
    /// <returns>
    /// What it will say; null when nothing is told: it has never heard of the run, or nobody is signed in.
    /// </returns>
    public static Task<RunVerdict>? Leave(RunOutcome run, bool isBossDefeated, int claimed)
    {
        if (KnownIdOf(run) is not { } runId || AuthRuntimeContext.Uid.Length == 0)
            return null;
        Task<RunVerdict> told = Game.Own<RunVerdicts>().Await(runId);
        // A continued run counts here, even if the hero has fallen meanwhile on the machine where the run was left.
        Game.Own<RunVerdicts>().UnderCover = IsServerThere && !run.WasTakenUp ? runId : null;
        int index = run.ListedIndex ?? run.Route!.stageIndex; // A known run has one of them.
        if (run.IsVictory)
            LeaveClear(run, runId, index, isBossDefeated, claimed);
        else if (claimed > 0 && run.Route is { } route)
            LeaveDeath(run, runId, route, isBossDefeated, claimed);
        else
            LeaveDeath(run, runId, index, isBossDefeated, claimed);
        return told;
    }

    /// <summary>
    /// The player doesn't go on with a run that was interrupted. It may still be open on another machine.
    /// </summary>
    public static void GiveUp(ActiveRunData run)
    {
        if (
            run.progress.gameMode == GameModeType.Normal
            && PaidRun.PriceOf(run) > 0
            && AuthRuntimeContext.Uid.Length > 0
        )
            DurableOutboundQueue.Leave(
                QueueItemType.RunRecordDeath,
                DeathKey(run.runId),
                new DurableOutboundQueue.RunRecordDeathPayload
                {
                    runId = run.runId,
                    bossDefeated = run.stageBossDefeated,
                    stageIndex = Math.Max(0, run.normalStageIndex),
                    clearedFloors = run.progress.currentFloorInStage,
                }
            );
    }

    static void LeaveClear(RunOutcome run, string runId, int index, bool isBossDefeated, int claimed)
    {
        DurableOutboundQueue.Leave(
            QueueItemType.RunConfirmClear,
            $"confirmClear:{runId}",
            new DurableOutboundQueue.RunConfirmClearPayload
            {
                runId = runId,
                bossDefeated = isBossDefeated,
                clearedStageIndex = index,
                useV2 = true,
                claimReward = claimed > 0,
                rewardMultiplier = run.Multiplier,
                route = run.Route,
                metrics = run.Measured,
            },
            starSeeds: claimed
        );
        DurableOutboundQueue.Leave(
            QueueItemType.RunRecordClear,
            $"recordClear:{runId}",
            new DurableOutboundQueue.RunRecordClearPayload { runId = runId, stageIndex = index }
        );
        StageManager stages = StageManager.Instance;
        if (run.ListedIndex is null || !stages.IsLastStageOfChapter(index))
            return;
        int chapter = stages.GetChapterIndexForStage(index);
        DurableOutboundQueue.Leave(
            QueueItemType.ProgressRecordChapterClear,
            $"chapterClear:{runId}:{chapter}",
            new DurableOutboundQueue.ProgressChapterClearPayload { runId = runId, chapterIndex = chapter }
        );
        GuestLinkPromptController.TryShow(GuestLinkPromptTrigger.FirstBossCleared);
    }

    /// <summary>The server counts what a stage of the campaign pays.</summary>
    static void LeaveDeath(RunOutcome run, string runId, CampaignStageRoute route, bool isBossDefeated, int claimed) =>
        DurableOutboundQueue.Leave(
            QueueItemType.CampaignRecordDeath,
            DeathKey(runId),
            new DurableOutboundQueue.CampaignRecordDeathPayload
            {
                runId = runId,
                bossDefeated = isBossDefeated,
                route = route,
                rewardStageOrder = run.Order,
                stageTotalFloors = run.StageFloors,
                clearedFloors = run.Floors,
                rewardMultiplier = run.Multiplier,
                rewardScale = run.Scale,
            },
            starSeeds: claimed
        );

    static void LeaveDeath(RunOutcome run, string runId, int index, bool isBossDefeated, int claimed) =>
        DurableOutboundQueue.Leave(
            QueueItemType.RunRecordDeath,
            DeathKey(runId),
            new DurableOutboundQueue.RunRecordDeathPayload
            {
                runId = runId,
                bossDefeated = isBossDefeated,
                claimReward = claimed > 0,
                stageIndex = index,
                clearedFloors = run.Floors,
                rewardMultiplier = run.Multiplier,
                rewardScale = run.Scale,
            },
            starSeeds: claimed
        );

    static string DeathKey(string runId) => $"recordDeath:{runId}";

    /// <summary>The id by which the server knows this run; null when it has never heard of it.</summary>
    static string? KnownIdOf(RunOutcome run) =>
        run.Mode == GameModeType.Normal && (run.ListedIndex is not null || run.Route is not null)
            ? run.PaidRunId
            : null;
}
