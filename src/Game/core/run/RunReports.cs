using OutGame.Backend;

/// <summary>Tells the server how a run went, in order and as soon as it can be reached. It asks for no reward: that was given here.</summary>
static class RunReports
{
    public static void Leave(RunOutcome run, bool isBossDefeated)
    {
        // A run that nobody has paid for is unknown there.
        if (run is not { Name.Length: > 0, Mode: GameModeType.Normal } || (run.ListedIndex ?? run.Route?.stageIndex) is not { } index) return;
        if (!run.IsVictory)
        {
            PurseCalls.Leave(QueueItemType.RunRecordDeath, $"recordDeath:{run.Name}", new DurableOutboundQueue.RunRecordDeathPayload
            {
                runId = run.Name, bossDefeated = isBossDefeated, stageIndex = index, clearedFloors = run.Floors, rewardMultiplier = run.Multiplier, rewardScale = run.Scale,
            });
            return;
        }
        PurseCalls.Leave(QueueItemType.RunConfirmClear, RouteInKey.Add(run.Route, $"confirmClear:{run.Name}", run.Measured), new DurableOutboundQueue.RunConfirmClearPayload
        {
            runId = run.Name, bossDefeated = isBossDefeated, clearedStageIndex = index, useV2 = true, rewardMultiplier = run.Multiplier,
        });
        PurseCalls.Leave(QueueItemType.RunRecordClear, $"recordClear:{run.Name}", new DurableOutboundQueue.RunRecordClearPayload { runId = run.Name, stageIndex = index });
        if (run.ListedIndex is null || StageManager.Instance is not { } stages || !stages.IsLastStageOfChapter(index)) return;
        PurseCalls.Leave(QueueItemType.ProgressRecordChapterClear, $"chapterClear:{run.Name}:{stages.GetChapterIndexForStage(index)}", new DurableOutboundQueue.ProgressChapterClearPayload { runId = run.Name, chapterIndex = stages.GetChapterIndexForStage(index) });
        OutGame.Auth.GuestLinkPromptController.TryShow(OutGame.Auth.GuestLinkPromptTrigger.FirstBossCleared);
    }
}
