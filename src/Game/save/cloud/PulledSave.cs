using Engine;
using OutGame.Auth;

/// <summary>
/// One answer of the server, and what it does to the save of this device: first <see cref="Decide"/> says what, then
/// <see cref="Carry"/> does it.
/// </summary>
/// <param name="answer">Null when the server couldn't be reached, or has sent a text that is no save.</param>
/// <param name="result">Filled here, for the code that has asked for the save.</param>
sealed class PulledSave(SaveLoadDataManager save, string uid, SaveSnapshotResponse? answer, PullAtBootResult result)
{
    readonly (int Lessons, int Stage) _before = Reached(save);

    /// <summary>The other device's save; null when the server has sent none.</summary>
    GameSaveData? _there;

    /// <summary>Whether a run is in progress here that hasn't gone on elsewhere.</summary>
    bool _hasRun;

    /// <summary>
    /// Whether a run goes on here that has ended on the other device. The next floor or the next start ends it here,
    /// too.
    /// </summary>
    bool _hasEndedThere;

    /// <summary>
    /// Whether the run of the other device was paid for, though its save doesn't say so yet: that device may have
    /// lost its power before it had heard the answer.
    /// </summary>
    bool _isRunPaid;

    /// <summary>
    /// The other device's save, and the answer that brought it. Used only for <see cref="PullDecision.Merge"/> and
    /// <see cref="PullDecision.KeepRun"/>, which are never decided without both.
    /// </summary>
    (SaveSnapshotResponse Answer, GameSaveData Save) Other => (answer!, _there!);

    /// <summary>
    /// Says what becomes of the save here. Unless that is another player's, the server's numbers are taken over
    /// already.
    /// </summary>
    public async Task<PullDecision> Decide(bool isNewAccount, bool prefersCopy)
    {
        // This includes a run that waits for the player's answer while a camp is played in its place.
        GameSaveData here = save.Checkpoints.ToKeep();
        string owner = here.local.lastKnownFirebaseUid;
        result.wasAlien = owner.Length > 0 && owner != uid;
        await ReadText(here);
        if (!result.wasAlien)
            TakeNumbers();
        ActiveRunData run = here.activeRun;
        Handover? handover = _there is null ? null : new(here, _there);
        _hasRun = run.runInProgress && (handover is null || !handover.IsLeftBehind && await GoesOn(run));
        _hasEndedThere = handover is { HasEndedThere: true };
        PullDecision decision = new PullFacts(
            IsStranger: result.wasAlien || owner.Length == 0 && isNewAccount && !SaveMerge.HasPlayed(here),
            HasAnswer: answer is not null,
            HasText: _there is not null,
            HasProgress: answer is { hasRestorableState: true },
            IsForced: result.forceCloudPull,
            HasRun: _hasRun || handover is { HasEndedHere: true },
            HasNewerRun: handover is { IsFurtherThere: true },
            PrefersCopy: prefersCopy,
            IsFirstOfLink: AccountRestartCoordinator.IsLinkBootCloudOverwriteSkipPending(uid)
        ).Decide();
        if (
            decision == PullDecision.Merge
            && Other.Save.activeRun is { runInProgress: true, runId: { Length: > 0 } runId, runStartedAtTicks: <= 0 }
        )
            _isRunPaid = await ServerRunCheck.IsPaid(runId);
        return decision;
    }

    /// <summary>Whether the decision replaces the save that is being played.</summary>
    public bool Replaces(PullDecision decision) =>
        decision switch
        {
            PullDecision.Merge => true,
            PullDecision.TakeProgress or PullDecision.BeginAnew => result.wasAlien,
            _ => false,
        };

    /// <summary>
    /// Whether the save stays, but the player has learnt or won something elsewhere that opens more of his camp.
    /// </summary>
    public bool OpensMore(PullDecision decision)
    {
        (int lessons, int stage) = Reached(save);
        return decision == PullDecision.Keep && !_hasRun && (lessons > _before.Lessons || stage > _before.Stage);
    }

    public void Carry(PullDecision decision)
    {
        switch (decision)
        {
            case PullDecision.Merge or PullDecision.TakeProgress or PullDecision.BeginAnew:
                Establish(decision);
                break;
            case PullDecision.Keep:
                if (!_hasRun)
                    ServerSnapshot.Apply(answer, appliesHighest: true, uid);
                Own();
                break;
            case PullDecision.KeepRun:
                result.skippedByLocalActiveRun = true;
                // Unseen, that save comes again when the run is over here, too: it holds what was bought there since.
                if (!_hasEndedThere)
                    save.Local.serverCopy.seen = Other.Answer.updatedAtUtc;
                save.Local.dontShowNoticeIds = DeviceMerge.HiddenNotices(save.Local, Other.Save.local);
                Own();
                break;
            case PullDecision.KeepLinked:
                AccountRestartCoordinator.ClearLinkBootCloudOverwriteSkip("link_boot_local_preserved");
                Own();
                break;
            case PullDecision.Wait:
                Log.Warning("[save] another player's save stays: nobody can tell what this account has");
                break;
            case PullDecision.Refuse:
                result.error = result.wasAlien
                    ? "EMPTY_FORCE_CLOUD_PULL_SNAPSHOT"
                    : "EMPTY_FORCE_CLOUD_PULL_SNAPSHOT_SAME_OWNER";
                break;
        }
    }

    /// <summary>
    /// A new save, merged from the one here and the other one; null when one of them has nothing new. The save here
    /// stays as it is.
    /// </summary>
    public GameSaveData? Join(PullDecision decision)
    {
        if (decision != PullDecision.Merge && (decision != PullDecision.KeepRun || _hasEndedThere))
            return null;
        GameSaveData here = save.CreateGameDataSnapshot();
        GameSaveData both =
            decision == PullDecision.KeepRun
                ? here
                : SaveMerge.MergeIncomingSnapshotWithAuthorityGuard(here, Other.Save, keepsRunEnd: true);
        both.local.serverCopy.seen = Other.Answer.updatedAtUtc;
        return both;
    }

    /// <summary>Reads the other device's save. A text that is no save counts as no answer.</summary>
    async Task ReadText(GameSaveData here)
    {
        if (answer is not { json: { Length: > 0 } json })
            return;
        _there = await SideWork.Run(() => SaveMerge.Read(save.Text, json, here));
        if (_there is not null)
            return;
        result.error = "The text holds no save.";
        answer = null;
    }

    void TakeNumbers()
    {
        ServerSnapshot.Apply(answer, appliesHighest: false, owner: null);
        // Without a text, the server has nothing that this save lacks.
        if (answer is { json.Length: 0 })
            save.Local.serverCopy.seen = answer.updatedAtUtc;
    }

    /// <summary>False when the run that waits for the player's answer has ended elsewhere.</summary>
    async Task<bool> GoesOn(ActiveRunData run) =>
        !save.Continues.IsNormalWaiting
        || await ServerRunCheck.Ask(run.runId, CancellationToken.None) == ServerRunCheck.Answer.GoesOn;

    /// <summary>How far the player has come in what opens more of the camp.</summary>
    static (int Lessons, int Stage) Reached(SaveLoadDataManager save) =>
        (LessonRecords.CountLearnt(save.Server), save.Server.highestNormalStageCleared);

    /// <summary>
    /// Puts the account's save in place, made from the server's answer and, if it fits, the save here.
    /// </summary>
    void Establish(PullDecision decision)
    {
        if (result.wasAlien)
            save.ChangeOwner(uid);
        LocalData here = save.Local;
        // On a new device, the player finds the settings that he has chosen elsewhere.
        bool keepsSettings = save.LocalOwnerUid == uid;
        if (keepsSettings)
            PreferredLanguage.Keep();
        if (decision == PullDecision.Merge)
        {
            save.OverwriteFromCloudJson(
                Other.Answer.json,
                saveToDisk: false,
                preservePendingLimitedPackageNormalRunEnd: !result.wasAlien
            );
            save.Local.serverCopy.seen = Other.Answer.updatedAtUtc;
            if (_isRunPaid)
                PaidRun.Know(save.ActiveRun.runId);
            if (keepsSettings)
                DeviceMerge.KeepSettings(here, save.Local);
        }
        ServerSnapshot.Apply(answer, appliesHighest: true, uid);
        save.StampLocalOwnerUid(uid, writeToDisk: false);
        save.MarkInitialized();
        save.SaveGame();
        result.appliedFullSnapshot = true;
        if (result.forceCloudPull)
            AccountRestartCoordinator.ClearForceCloudPullPending($"applied_{decision}");
    }

    /// <summary>Keeps the save here, as the one of this account.</summary>
    void Own()
    {
        save.StampLocalOwnerUid(uid, writeToDisk: false);
        GameManager.Instance.LessonRecords.KnowKarmaFromBefore(uid, isKnownToServer: answer is not null);
        save.SaveAccountSoon();
    }
}
