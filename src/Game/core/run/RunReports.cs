using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>Tells the server how a run went, in order and as soon as it can be reached.</summary>
static class RunReports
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
        IsServerThere && IsKnown(run) && !(run.IsVictory && run.Route is not null);

    /// <param name="claimed">The star seeds that it shall pay; 0 when they were given here.</param>
    /// <returns>
    /// What it will say; null when nothing is told: it has never heard of the run, or nobody is signed in.
    /// </returns>
    public static Task<RunVerdict>? Leave(RunOutcome run, bool isBossDefeated, int claimed)
    {
        if (!IsKnown(run) || AuthRuntimeContext.Uid.Length == 0)
            return null;
        Task<RunVerdict> told = Game.Own<RunVerdicts>().Await(run.Name);
        // A continued run counts here, even if the hero has fallen meanwhile on the machine where the run was left.
        Game.Own<RunVerdicts>().UnderCover = IsServerThere && !run.WasTakenUp ? run.Name : null;
        int index = run.ListedIndex ?? run.Route!.stageIndex; // A known run has one of them.
        if (run.IsVictory)
            LeaveClear(run, index, isBossDefeated, claimed);
        else if (claimed > 0 && run.Route is { } route)
            LeaveDeath(run, route, isBossDefeated, claimed);
        else
            LeaveDeath(run, index, isBossDefeated, claimed);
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

    static void LeaveClear(RunOutcome run, int index, bool isBossDefeated, int claimed)
    {
        DurableOutboundQueue.Leave(
            QueueItemType.RunConfirmClear,
            RouteInKey.Add(run.Route, $"confirmClear:{run.Name}", run.Measured),
            new DurableOutboundQueue.RunConfirmClearPayload
            {
                runId = run.Name,
                bossDefeated = isBossDefeated,
                clearedStageIndex = index,
                useV2 = true,
                claimReward = claimed > 0,
                rewardMultiplier = run.Multiplier,
            },
            starSeeds: claimed
        );
        DurableOutboundQueue.Leave(
            QueueItemType.RunRecordClear,
            $"recordClear:{run.Name}",
            new DurableOutboundQueue.RunRecordClearPayload { runId = run.Name, stageIndex = index }
        );
        StageManager stages = StageManager.Instance;
        if (run.ListedIndex is null || !stages.IsLastStageOfChapter(index))
            return;
        int chapter = stages.GetChapterIndexForStage(index);
        DurableOutboundQueue.Leave(
            QueueItemType.ProgressRecordChapterClear,
            $"chapterClear:{run.Name}:{chapter}",
            new DurableOutboundQueue.ProgressChapterClearPayload { runId = run.Name, chapterIndex = chapter }
        );
        GuestLinkPromptController.TryShow(GuestLinkPromptTrigger.FirstBossCleared);
    }

    /// <summary>The server counts what a stage of the campaign pays.</summary>
    static void LeaveDeath(RunOutcome run, CampaignStageRoute route, bool isBossDefeated, int claimed) =>
        DurableOutboundQueue.Leave(
            QueueItemType.CampaignRecordDeath,
            DeathKey(run.Name),
            new DurableOutboundQueue.CampaignRecordDeathPayload
            {
                runId = run.Name,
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

    static void LeaveDeath(RunOutcome run, int index, bool isBossDefeated, int claimed) =>
        DurableOutboundQueue.Leave(
            QueueItemType.RunRecordDeath,
            DeathKey(run.Name),
            new DurableOutboundQueue.RunRecordDeathPayload
            {
                runId = run.Name,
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

    /// <summary>The run was paid for, so the server has heard of it.</summary>
    static bool IsKnown(RunOutcome run) =>
        run is { Name.Length: > 0, Mode: GameModeType.Normal }
        && (run.ListedIndex is not null || run.Route is not null);
}
