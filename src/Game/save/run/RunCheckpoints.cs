using Engine;
using OutGame.Backend;

/// <summary>
/// Decides how the file keeps the run. A run that can be continued is saved as it stands, but only while it is played
/// or a gateway is open. A run of another mode is saved as it was at its last checkpoint, with the few newer counters
/// that must not be lost.
/// </summary>
public sealed class RunCheckpoints(SaveLoadDataManager save, SaveText text)
{
    /// <summary>
    /// The copy that the file gets of a run of another mode. Null when the save's own run is written as it stands.
    /// </summary>
    ActiveRunData? _kept;

    /// <summary>The run that was set aside, and the save that it belongs to.</summary>
    (GameSaveData Save, ActiveRunData Run)? _aside;
    int _openGateways;

    public bool IsGatewayOpen => _openGateways > 0;

    /// <summary>Whether something is played with a copy of the run.</summary>
    public bool IsAside => _aside is not null;

    /// <summary>
    /// The run that the file holds in place of the save's own one, whose place it may take later: it was set aside, or
    /// waits for the player's answer. Null when there is none.
    /// </summary>
    public ActiveRunData? Untouched => _aside?.Run ?? save.Continues.InFile;

    /// <summary>Only in some modes a run can be continued after a break.</summary>
    public bool CanRunBeContinued => save.ActiveRun.runInProgress && Continues.LimitOf(save.CurrentGameMode) > 0;

    bool IsRunOfAnotherMode => save.ActiveRun.runInProgress && !CanRunBeContinued;

    public void OpenGateway() => _openGateways++;

    public void CloseGateway() => _openGateways--;

    /// <summary>Saves the run as it stands at this moment.</summary>
    public void SaveAtGateway(bool immediate)
    {
        if (!save.CanSave)
            return;
        AchievementManager.Instance.FlushPendingProgressAsync().Watch("telling of achievements");
        OpenGateway();
        try
        {
            if (save.Camp.IsHere)
                save.Camp.Commit();
            List<int> found = save.Discoveries.Commit();
            Capture();
            save.RecordBossBlessingRewardsCarriedIntoRun();
            save.SaveCheckpoint(SaveMode.MetaOnly, immediate);
            if (found.Count > 0)
                save.Discoveries.Tell(found).Watch("telling the server which blessings were found");
        }
        finally
        {
            CloseGateway();
        }
    }

    /// <summary>Brings what the file will hold of the run up to date.</summary>
    public void Capture()
    {
        if (!CanRunBeContinued)
        {
            KeepAsSaved();
            return;
        }
        _kept = null;
        bool isPlayed =
            GameManager.TryGetInstance(out GameManager? game) // Some tests have only a save.
            && game.CurrentState == GameManager.GameState.InRun;
        // While another save is being put in place, the live run is still the old one.
        if (!save.CanSave || !isPlayed && !IsGatewayOpen)
            return;
        try
        {
            game?.SyncLiveRunStateForCheckpoint();
            save.Live.Commit();
        }
        // Only logged, or one broken hero or board would keep everything else from being saved.
        catch (Exception problem)
        {
            Log.Error("[save] the run is saved as it last was", problem);
        }
    }

    /// <summary>Keeps the run of the save, and not the live run, which may be another one.</summary>
    public void KeepAsSaved() => _kept = IsRunOfAnotherMode ? text.Copy(save.ActiveRun) : null;

    public void Forget() => _kept = null;

    /// <inheritdoc cref="SaveLoadDataManager.TryGetCurrentFloorRoomSave"/>
    public RoomMinimalSave? FindRoom()
    {
        ProgressSave progress = save.Progress;
        int floor = save.CurrentFloorInStage;
        return floor < progress.currentStageData?.roomSequence.Count
            ? progress.rooms.Find(room =>
                room.floorIndex == StageManager.GetStableRoomSaveKeyForLinearFloor(floor, progress)
            )
            : null;
    }

    /// <summary>Brings the identity of the run into the copy.</summary>
    public void KeepSession(string reason)
    {
        ActiveRunData run = save.ActiveRun;
        if (IsRunOfAnotherMode)
        {
            _kept ??= text.Copy(run);
            _kept.runStartedAtTicks = run.runStartedAtTicks;
            _kept.rngEventSeq = run.rngEventSeq;
            CopyNewest(run, _kept);
        }
        Log.Info(
            $"[RunStart] activeRun server session snapshot refreshed. reason={reason} "
                + $"runInProgress={run.runInProgress} runId={DurableOutboundQueue.UidSuffix(run.runId)} "
                + $"karmaRngIssued={run.karmaRng.IsIssued}"
        );
    }

    /// <summary>Brings the run's debts and promises to the player into the copy.</summary>
    public void KeepPromises()
    {
        if (!IsRunOfAnotherMode)
            return;
        _kept ??= text.Copy(save.ActiveRun);
        _kept.nextPickupSpawnSeq = save.ActiveRun.nextPickupSpawnSeq;
        CopyNewest(save.ActiveRun, _kept);
    }

    /// <summary>
    /// The number of the next item that drops in this run, counted from 1. No number is given twice, even after a
    /// restart.
    /// </summary>
    public long NumberPickup()
    {
        ActiveRunData run = save.ActiveRun;
        run.nextPickupSpawnSeq = run.nextPickupSpawnSeq is < 0 or long.MaxValue ? 1 : run.nextPickupSpawnSeq + 1;
        if (_kept is not null)
            _kept.nextPickupSpawnSeq = run.nextPickupSpawnSeq;
        save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: false);
        return run.nextPickupSpawnSeq;
    }

    /// <summary>Called when the boss of a stage falls. In normal runs that is saved at once.</summary>
    public void KeepBossDefeat()
    {
        ActiveRunData run = save.ActiveRun;
        if (
            save.CurrentGameMode != GameModeType.Normal
            || !run.runInProgress
            || run.normalStageIndex < 0
            || run.stageBossDefeated
        )
            return;
        run.stageBossDefeated = true;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    /// <summary>Counts only in a run on a stage of the campaign.</summary>
    public void KeepHits(int hits, bool saveToDisk)
    {
        if (save.ActiveRun is not { campaignRoute.IsValid: true } run)
            return;
        run.campaignObjectivePlayerHitCount = Math.Max(0, hits);
        if (saveToDisk)
            CountedHits.Instance.Keep(run.runId, run.campaignObjectivePlayerHitCount);
    }

    /// <summary>
    /// Lets something else be played with a copy of the run. Nothing of that is saved, and <see cref="TakeBack"/> ends
    /// it.
    /// </summary>
    public void SetAside()
    {
        GameSaveData now = save.CurrentGameData;
        _aside = (now, now.activeRun);
        now.activeRun = text.Copy(now.activeRun);
    }

    public void TakeBack()
    {
        if (_aside is { } aside)
        {
            save.Live.KeepAccountItems(aside.Run.inventory);
            aside.Save.activeRun = aside.Run;
        }
        _aside = null;
    }

    /// <summary>The save as it belongs in the file. A run that can be continued is first brought up to date.</summary>
    public GameSaveData ToKeep()
    {
        // Some callers save without asking whether they may, for example at a sign-in.
        if (Untouched is { } untouched)
            return text.With(save.CurrentGameData, untouched);
        if (CanRunBeContinued)
            Capture();
        GameSaveData now = save.CurrentGameData;
        if (_kept is null || !now.activeRun.runInProgress)
            return now;
        return text.With(now, _kept);
    }

    void CopyNewest(ActiveRunData from, ActiveRunData to)
    {
        to.runId = from.runId;
        to.runSeed = from.runSeed;
        to.continueUsedCount = from.continueUsedCount;
        to.continueUsed = from.continueUsed;
        to.campaignObjectivePlayerHitCount = from.campaignObjectivePlayerHitCount;
        to.stageBossDefeated = from.stageBossDefeated;
        to.karmaRng = text.Copy(from.karmaRng);
        to.karmaOfferSnapshots = from.karmaOfferSnapshots.ConvertAll(text.Copy);
        to.owedKarmaChoiceLevels = [.. from.owedKarmaChoiceLevels];
        to.runContentPolicy = from.runContentPolicy is null ? null : text.Copy(from.runContentPolicy);
    }
}
