/// <summary>Checkpoints of a run: only while a gateway is open does the live run reach the save.</summary>
public partial class SaveLoadDataManager
{
    int _runtimeSaveGatewayDepth;

    public void PushRuntimeSaveGateway() => _runtimeSaveGatewayDepth++;
    public void PopRuntimeSaveGateway() => _runtimeSaveGatewayDepth = Math.Max(0, _runtimeSaveGatewayDepth - 1);
    public bool CanCommitRuntimeSnapshot() => _runtimeSaveGatewayDepth > 0;

    /// <summary>The run as it stands at this moment.</summary>
    public void SaveRuntimeCheckpointAtGateway(bool immediate)
    {
        if (!CanSave) return;
        PushRuntimeSaveGateway();
        try
        {
            if (ShouldPersistHubPreparation()) CommitHubPreparationIntoSave(false);
            CapturePersistedActiveRunSnapshot();
            if (immediate) SaveGame();
            else SaveSoonInternal();
        }
        finally { PopRuntimeSaveGateway(); }
    }

    static void ClearInvalidRunSessionIdentity(ActiveRunData run)
    {
        ClearRunIdentity(run);
        run.runtimePlaySeconds = 0;
    }

    /// <summary>What tells one run from another. The road, the seconds played and what the hero carries are not part of it.</summary>
    static void ClearRunIdentity(ActiveRunData run)
    {
        (run.runInProgress, run.runId, run.runSeed, run.runStartedAtTicks, run.normalStageIndex) = (false, "", 0, 0, -1);
        (run.continueUsedCount, run.continueUsed, run.campaignObjectivePlayerHitCount, run.stageBossDefeated) = (0, false, 0, false);
        (run.runRewardMultiplier, run.runRewardScale) = (1, 1);
        (run.nextPickupSpawnSeq, run.rngEventSeq) = (0, 0);
        (run.karmaRng, run.karmaOfferSnapshots, run.owedKarmaChoiceLevels, run.runContentPolicy) = (new(), [], [], null);
    }
}
