using Engine;

/// <summary>
/// The run as the file keeps it: a copy taken at checkpoints, so that play goes on without half of it reaching the disk. Single
/// counters that must not be lost are written into the copy as well.
/// </summary>
public partial class SaveLoadDataManager
{
    // Most copies are only replaced by the next one, so the record is made when somebody first changes it.
    string? _keptRunText;
    ActiveRunData? _keptRun;

    bool HasKeptRun => _keptRun is not null || _keptRunText is not null;

    /// <summary>Only such runs can be continued later.</summary>
    public bool ShouldPersistRunSnapshot() => ActiveRun.runInProgress && CurrentGameMode is GameModeType.Normal or GameModeType.Classic;

    public void CapturePersistedActiveRunSnapshotPublic() => CapturePersistedActiveRunSnapshot();

    public void InvalidatePersistedActiveRunSnapshot() => (_keptRun, _keptRunText) = (null, null);

    /// <summary>Brings the identity of the run into the copy.</summary>
    public bool RefreshPersistedActiveRunServerSessionSnapshot(string reason)
    {
        ActiveRunData kept = KeptRun(), run = ActiveRun;
        (kept.runInProgress, kept.runStartedAtTicks, kept.rngEventSeq) = (run.runInProgress, run.runStartedAtTicks, run.rngEventSeq);
        CopyIdentity(run, kept);
        Log.Info($"[RunStart] activeRun server session snapshot refreshed. reason={reason} runInProgress={kept.runInProgress} runId={kept.runId} karmaRngIssued={kept.karmaRng.IsIssued}");
        return true;
    }

    /// <summary>Brings what the run owes and was promised into the copy.</summary>
    public void SyncPersistedActiveRunRuntimeState(string reason)
    {
        ActiveRunData kept = KeptRun();
        kept.nextPickupSpawnSeq = ActiveRun.nextPickupSpawnSeq;
        CopyIdentity(ActiveRun, kept);
    }

    /// <summary>The number of the next item that drops in this run; the first is 1. None is given twice, also after a restart.</summary>
    public long AllocatePickupSpawnSeqForActiveRun()
    {
        ActiveRunData run = ActiveRun;
        run.nextPickupSpawnSeq = run.nextPickupSpawnSeq is < 0 or long.MaxValue ? 1 : run.nextPickupSpawnSeq + 1;
        KeptRun().nextPickupSpawnSeq = run.nextPickupSpawnSeq;
        SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: false);
        return run.nextPickupSpawnSeq;
    }

    void CapturePersistedActiveRunSnapshot()
    {
        if (ShouldPersistRunSnapshot() && (CanCommitRuntimeSnapshot() || GameManager.TryGetInstance(out GameManager? game) && game.CurrentState == GameManager.GameState.InRun))
        {
            if (GameManager.TryGetInstance(out GameManager? live)) live.SyncLiveRunStateForCheckpoint();
            else SyncRuntimeBingoFromManager();
            CommitRuntimeIntoSave();
        }
        KeepRunAsItIs();
    }

    void KeepRunAsItIs() => (_keptRun, _keptRunText) = (null, _json.Write(ActiveRun));

    /// <summary>The copy, to be changed.</summary>
    ActiveRunData KeptRun()
    {
        if (_keptRun is not null) return _keptRun;
        if (_keptRunText is null) KeepRunAsItIs();
        _keptRun = _json.Read<ActiveRunData>(_keptRunText!)!; // Written just above, or when it was taken.
        _keptRunText = null;
        return _keptRun;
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
