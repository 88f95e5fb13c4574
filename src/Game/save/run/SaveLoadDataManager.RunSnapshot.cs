using Engine;

/// <summary>
/// The run as the file keeps it. A run that can be continued is saved as it stands. One of another mode is saved as it was at
/// its last checkpoint, with the few counters since then that must not be lost.
/// </summary>
public partial class SaveLoadDataManager
{
    ActiveRunData? _keptRun;

    /// <summary>Only such runs can be continued later.</summary>
    public bool ShouldPersistRunSnapshot() => ActiveRun.runInProgress && CurrentGameMode is GameModeType.Normal or GameModeType.Classic;

    bool IsRunOfAnotherMode => ActiveRun.runInProgress && !ShouldPersistRunSnapshot();

    public void CapturePersistedActiveRunSnapshotPublic() => CapturePersistedActiveRunSnapshot();
    public void InvalidatePersistedActiveRunSnapshot() => _keptRun = null;

    /// <summary>Brings the identity of the run into the copy.</summary>
    public bool RefreshPersistedActiveRunServerSessionSnapshot(string reason)
    {
        ActiveRunData run = ActiveRun;
        if (IsRunOfAnotherMode)
        {
            ActiveRunData kept = _keptRun ??= Copy(run);
            (kept.runInProgress, kept.runStartedAtTicks, kept.rngEventSeq) = (run.runInProgress, run.runStartedAtTicks, run.rngEventSeq);
            CopyIdentity(run, kept);
        }
        Log.Info($"[RunStart] activeRun server session snapshot refreshed. reason={reason} runInProgress={run.runInProgress} runId={run.runId} karmaRngIssued={run.karmaRng.IsIssued}");
        return true;
    }

    /// <summary>Brings what the run owes and was promised into the copy.</summary>
    public void SyncPersistedActiveRunRuntimeState(string reason)
    {
        if (!IsRunOfAnotherMode) return;
        _keptRun ??= Copy(ActiveRun);
        _keptRun.nextPickupSpawnSeq = ActiveRun.nextPickupSpawnSeq;
        CopyIdentity(ActiveRun, _keptRun);
    }

    /// <summary>The number of the next item that drops in this run; the first is 1. None is given twice, also after a restart.</summary>
    public long AllocatePickupSpawnSeqForActiveRun()
    {
        ActiveRunData run = ActiveRun;
        run.nextPickupSpawnSeq = run.nextPickupSpawnSeq is < 0 or long.MaxValue ? 1 : run.nextPickupSpawnSeq + 1;
        if (_keptRun is not null) _keptRun.nextPickupSpawnSeq = run.nextPickupSpawnSeq;
        SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: false);
        return run.nextPickupSpawnSeq;
    }

    void CapturePersistedActiveRunSnapshot()
    {
        if (!ShouldPersistRunSnapshot())
        {
            _keptRun = IsRunOfAnotherMode ? Copy(ActiveRun) : null;
            return;
        }
        _keptRun = null;
        bool isPlayed = GameManager.TryGetInstance(out GameManager? game) && game.CurrentState == GameManager.GameState.InRun;
        // While a save is being put in place, the live run may still be another one.
        if (!CanSave || !isPlayed && !CanCommitRuntimeSnapshot()) return;
        try
        {
            game?.SyncLiveRunStateForCheckpoint();
            CommitRuntimeIntoSave();
        }
        // One broken hero or board, and nothing would be saved for the rest of the session.
        catch (Exception problem) { Log.Error("[save] the run is saved as it last was", problem); }
    }

    void CopyIdentity(ActiveRunData from, ActiveRunData to)
    {
        (to.runId, to.runSeed) = (from.runId, from.runSeed);
        (to.continueUsedCount, to.continueUsed) = (from.continueUsedCount, from.continueUsed);
        (to.campaignObjectivePlayerHitCount, to.stageBossDefeated) = (from.campaignObjectivePlayerHitCount, from.stageBossDefeated);
        to.karmaRng = Copy(from.karmaRng);
        to.karmaOfferSnapshots = from.karmaOfferSnapshots.ConvertAll(Copy);
        to.owedKarmaChoiceLevels = [.. from.owedKarmaChoiceLevels];
        to.runContentPolicy = from.runContentPolicy is null ? null : Copy(from.runContentPolicy);
    }
}
