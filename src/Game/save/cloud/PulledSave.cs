using Engine;
using OutGame.Auth;

/// <summary>
/// One answer of the server, and what it does to the save of this device. <see cref="Judge"/> finds out what that is,
/// and changes nothing. <see cref="Carry"/> does it, maybe later.
/// </summary>
sealed class PulledSave(SaveLoadDataManager save, string uid)
{
    /// <summary>How far the player had come here before the server's numbers were taken over.</summary>
    readonly (int Lessons, int Stage) _before = Reached(save);

    public required PullDecision Decision { get; init; }

    /// <summary>Whether the save here is another player's.</summary>
    public required bool IsStrangers { get; init; }

    /// <summary>Whether the player has switched to this account, so its save counts more than the one here.</summary>
    public required bool IsForced { get; init; }

    /// <summary>Why the server's answer can't be used; null if it can.</summary>
    public required string? Error { get; init; }

    /// <summary>
    /// Null when the server couldn't be reached. Its numbers count even if the save beside them can't be read.
    /// </summary>
    public required SaveSnapshotResponse? Answer { get; init; }

    /// <summary>
    /// Null when the server has sent no save. <see cref="PullDecision.Merge"/> and <see cref="PullDecision.Skip"/> are
    /// never decided then.
    /// </summary>
    public required OtherSave? Other { get; init; }

    /// <summary>Whether a run is in progress here that hasn't gone on elsewhere.</summary>
    public required bool HasRun { get; init; }

    /// <summary>Says what becomes of the save here.</summary>
    /// <param name="answer">Null when the server couldn't be reached.</param>
    /// <param name="isForced">See <see cref="IsForced"/>.</param>
    /// <param name="prefersCopy">Whether the server's save counts more than a run in progress here.</param>
    public static async Task<PulledSave> Judge(
        SaveLoadDataManager save,
        string uid,
        SaveSnapshotResponse? answer,
        bool isForced = false,
        bool isNewAccount = false,
        bool prefersCopy = false
    )
    {
        // This includes a run that waits for the player's answer while a camp is played in its place.
        GameSaveData here = save.Checkpoints.ToKeep();
        string owner = here.local.lastKnownFirebaseUid;
        bool isStrangers = owner.Length > 0 && owner != uid;
        (GameSaveData? there, string? problem) = await Read(save.Text, answer?.json, here);
        Handover? handover = there is null ? null : new(here, there);
        bool hasRun =
            here.activeRun.runInProgress
            && (handover is null || !handover.IsLeftBehind && await GoesOn(save.Continues, here.activeRun));
        PullDecision decision = new PullFacts(
            IsStranger: isStrangers || owner.Length == 0 && isNewAccount && !SaveMerge.HasPlayed(here),
            HasAnswer: answer is not null && problem is null,
            HasText: there is not null,
            HasProgress: answer is { hasRestorableState: true },
            IsForced: isForced,
            HasRun: hasRun,
            HasEndedHere: handover is { HasEndedHere: true },
            HasNewerRun: handover is { IsFurtherThere: true },
            PrefersCopy: prefersCopy,
            IsFirstOfLink: AccountRestartCoordinator.IsLinkBootCloudOverwriteSkipPending(uid)
        ).Decide();
        return new(save, uid)
        {
            Decision = decision,
            IsStrangers = isStrangers,
            IsForced = isForced,
            Error =
                problem is not null ? problem
                : decision != PullDecision.Refuse ? null
                : isStrangers ? "EMPTY_FORCE_CLOUD_PULL_SNAPSHOT"
                : "EMPTY_FORCE_CLOUD_PULL_SNAPSHOT_SAME_OWNER",
            Answer = answer,
            Other =
                answer is null || there is null
                    ? null
                    : new(
                        answer.json,
                        answer.updatedAtUtc,
                        there.local,
                        HasEndedRun: handover is { HasEndedThere: true },
                        IsRunPaid: decision == PullDecision.Merge && await IsPaidUnheard(there.activeRun)
                    ),
            HasRun = hasRun,
        };
    }

    /// <summary>
    /// Takes over how far the player has come by the server's word, unless the save here is another player's. That can
    /// be done at any moment, also while the other save still has to wait.
    /// </summary>
    public void TakeNumbers()
    {
        if (IsStrangers)
            return;
        ServerSnapshot.Apply(Answer, appliesHighest: false, owner: null);
        // Without a text, the server has nothing that this save lacks.
        if (Answer is { json.Length: 0 })
            save.Local.serverCopy.MarkTaken(Answer.updatedAtUtc);
    }

    /// <summary>Whether that replaces the save that is being played.</summary>
    public bool Replaces => Decision == PullDecision.Merge || Establishes && IsStrangers;

#pragma warning disable CS8524 // Every decision has a name, and the compiler asks here what a new one does.
    /// <summary>Whether the account's save is put in place here, made from what the server has sent.</summary>
    public bool Establishes =>
        Decision switch
        {
            PullDecision.Merge or PullDecision.TakeProgress or PullDecision.BeginAnew => true,
            PullDecision.Keep or PullDecision.Skip or PullDecision.KeepLinked => false,
            PullDecision.Wait or PullDecision.Refuse => false,
        };

    /// <summary>
    /// Returns whether the save stays, but the player has learnt or won something elsewhere that opens more of his
    /// camp.
    /// </summary>
    public bool Carry()
    {
        Action carry = Decision switch
        {
            PullDecision.Merge or PullDecision.TakeProgress or PullDecision.BeginAnew => Establish,
            PullDecision.Keep => Keep,
            PullDecision.Skip => Skip,
            PullDecision.KeepLinked => KeepLinked,
            PullDecision.Wait => static () =>
                Log.Warning("[save] another player's save stays: nobody can tell what this account has"),
            PullDecision.Refuse => static () => { }, // The save stays as it is, and Error says why.
        };
        carry();
        (int lessons, int stage) = Reached(save);
        return Decision == PullDecision.Keep && !HasRun && (lessons > _before.Lessons || stage > _before.Stage);
    }

    /// <summary>
    /// What the server gets in place of the other save: both merged, or the one here if that counts more. Null if the
    /// other one must stay there. The save here stays as it is.
    /// </summary>
    public GameSaveData? Join()
    {
        GameSaveData here = save.CreateGameDataSnapshot();
        GameSaveData? both = Decision switch
        {
            PullDecision.Merge => SaveMerge.Join(save.Text, here, Other!.Json, keepsRunEnd: true),
            PullDecision.Skip => Other!.HasEndedRun ? null : here,
            PullDecision.TakeProgress or PullDecision.BeginAnew or PullDecision.Keep => null,
            PullDecision.KeepLinked or PullDecision.Wait or PullDecision.Refuse => null,
        };
        both?.local.serverCopy.MarkTaken(Other!.SentAt);
        return both;
    }
#pragma warning restore CS8524

    /// <summary>
    /// The save in the text, or why it can't be read. The other device may have a newer version of the game, so the
    /// server keeps such a text: it goes on refusing copies from here until this device can read what it has.
    /// </summary>
    static async Task<(GameSaveData? There, string? Problem)> Read(SaveText text, string? json, GameSaveData here)
    {
        if (string.IsNullOrEmpty(json))
            return default;
        try
        {
            GameSaveData? there = await SideWork.Run(() => SaveMerge.Read(text, json, here));
            return (there, there is null ? "The text holds no save." : null);
        }
        catch (WireJsonException problem)
        {
            return (null, problem.Message);
        }
    }

    /// <summary>False when the run that waits for the player's answer has ended elsewhere.</summary>
    static async Task<bool> GoesOn(Continues continues, ActiveRunData run) =>
        !continues.IsNormalWaiting
        || await ServerRunCheck.Ask(run.runId, CancellationToken.None) == ServerRunCheck.Answer.GoesOn;

    /// <summary>
    /// Whether the run was paid for, though the save doesn't say so yet: the other device may have lost its power
    /// before it had heard the answer.
    /// </summary>
    static async Task<bool> IsPaidUnheard(ActiveRunData run) =>
        run is { runInProgress: true, runId.Length: > 0, runStartedAtTicks: <= 0 }
        && await ServerRunCheck.IsPaid(run.runId);

    /// <summary>How far the player has come in what opens more of the camp.</summary>
    static (int Lessons, int Stage) Reached(SaveLoadDataManager save) =>
        (LessonRecords.CountLearnt(save.Server), save.Server.highestNormalStageCleared);

    /// <summary>
    /// Puts the account's save in place, made from the server's answer and, if it fits, the save here.
    /// </summary>
    void Establish()
    {
        if (IsStrangers)
            save.ChangeOwner(uid);
        LocalData here = save.Local;
        // On a new device, the player finds the settings that he has chosen elsewhere.
        bool keepsSettings = save.LocalOwnerUid == uid;
        if (keepsSettings)
            PreferredLanguage.Keep();
        if (Decision == PullDecision.Merge)
        {
            save.OverwriteFromCloudJson(
                Other!.Json,
                saveToDisk: false,
                preservePendingLimitedPackageNormalRunEnd: !IsStrangers
            );
            save.Local.serverCopy.MarkTaken(Other.SentAt);
            if (Other.IsRunPaid)
                PaidRun.Know(save.ActiveRun.runId);
            if (keepsSettings)
                DeviceMerge.KeepSettings(here, save.Local);
        }
        ServerSnapshot.Apply(Answer, appliesHighest: true, uid);
        save.StampLocalOwnerUid(uid, writeToDisk: false);
        save.MarkInitialized();
        save.SaveGame();
        if (IsForced)
            AccountRestartCoordinator.ClearForceCloudPullPending($"applied_{Decision}");
    }

    void Keep()
    {
        if (!HasRun)
            ServerSnapshot.Apply(Answer, appliesHighest: true, uid);
        Own();
    }

    void Skip()
    {
        // Not marked, that save comes again when the run is over here, too: it holds what was bought there since.
        if (!Other!.HasEndedRun)
            save.Local.serverCopy.MarkTaken(Other.SentAt);
        DeviceMerge.MergeGains(Other.Local, save.Local);
        Own();
    }

    void KeepLinked()
    {
        AccountRestartCoordinator.ClearLinkBootCloudOverwriteSkip("link_boot_local_preserved");
        Own();
    }

    /// <summary>Keeps the save here, as the one of this account.</summary>
    void Own()
    {
        save.StampLocalOwnerUid(uid, writeToDisk: false);
        KarmaVeterans.Excuse(uid, isKnownToServer: Answer is not null);
        save.SaveAccountSoon();
    }

    /// <param name="Json">It is merged only when it is put in place, since the player goes on here until then.</param>
    /// <param name="SentAt">When the server got it, for <see cref="SaveCopyMark.MarkTaken"/>.</param>
    /// <param name="Local">What the other device knows, for <see cref="DeviceMerge.MergeGains"/>.</param>
    /// <param name="HasEndedRun">
    /// Whether a run goes on here that has ended there. The next floor or the next start ends it here, too.
    /// </param>
    /// <param name="IsRunPaid">Whether the run in it was paid for, though the save itself doesn't say so yet.</param>
    public sealed record OtherSave(string Json, string SentAt, LocalData Local, bool HasEndedRun, bool IsRunPaid);
}
