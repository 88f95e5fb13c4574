using Engine;
using OutGame.Auth;

/// <summary>
/// One answer of the server, and what it does to the save of this device. <see cref="Judge"/> finds out what that is,
/// and changes nothing. <see cref="Carry"/> does it, maybe later.
/// </summary>
sealed class PulledSave(SaveLoadDataManager save, string uid, PullFacts facts)
{
    /// <summary>How far the player had come here before the server's numbers were taken over.</summary>
    readonly (int Lessons, int Stage) _before = Reached(save);

    public PullDecision Decision { get; } = facts.Decide();

    /// <summary>Whether the save here is another player's.</summary>
    public required bool IsStrangers { get; init; }

    /// <summary>
    /// Null when the server couldn't be reached. Its numbers count even if the save beside them can't be read.
    /// </summary>
    public required SaveSnapshotResponse? Answer { get; init; }

    /// <summary>Why the save in the answer can't be read; null if it can, or if there is none.</summary>
    public required string? Problem { get; init; }

    /// <summary>
    /// The other device's save in the answer. Without one, neither <see cref="PullDecision.Merge"/> nor
    /// <see cref="PullDecision.Skip"/> is ever decided.
    /// </summary>
    public required GameSaveData? There { get; init; }

    /// <summary>
    /// Whether a run goes on here that has ended there. The next floor or the next start ends it here, too. Then the
    /// other save is needed again, since it holds what was bought after that run.
    /// </summary>
    public required bool IsNeededLater { get; init; }

    /// <summary>Why the player can't have what he wants from the server; null if he can.</summary>
    public string? Error =>
        Problem is not null ? Problem
        : Decision != PullDecision.Refuse ? null
        : IsStrangers ? "EMPTY_FORCE_CLOUD_PULL_SNAPSHOT"
        : "EMPTY_FORCE_CLOUD_PULL_SNAPSHOT_SAME_OWNER";

    /// <summary>Whether the account's save is put in place here, made from what the server has sent.</summary>
    public bool Establishes => Deed == Establish;

    /// <summary>Whether that replaces the save that is being played.</summary>
    public bool Replaces => Decision == PullDecision.Merge || Establishes && IsStrangers;

#pragma warning disable CS8524 // Every decision has a name, and the compiler asks here what a new one does.
    Action Deed =>
        Decision switch
        {
            PullDecision.Merge or PullDecision.TakeProgress or PullDecision.BeginAnew => Establish,
            PullDecision.Keep => Keep,
            PullDecision.Skip => Skip,
            PullDecision.KeepLinked => KeepLinked,
            PullDecision.Wait => static () =>
                Log.Warning("[save] another player's save stays: nobody can tell what this account has"),
            PullDecision.Refuse => static () => { }, // The save stays as it is, and Error says why.
        };
#pragma warning restore CS8524

    /// <summary>Says what becomes of the save here.</summary>
    /// <param name="answer">Null when the server couldn't be reached.</param>
    /// <param name="isForced">See <see cref="PullFacts.IsForced"/>.</param>
    /// <param name="prefersCopy">See <see cref="PullFacts.PrefersCopy"/>.</param>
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
        (GameSaveData? there, string? problem) = await Read(
            save.Text,
            answer?.json,
            isStrangers ? NewSave.Create() : here // Nothing of a stranger's gets into his save.
        );
        if (there is not null && !isStrangers)
            save.Copies.GoBack(there);
        Handover? handover = there is null ? null : new(here, there);
        var facts = new PullFacts(
            IsNotHis: isStrangers || owner.Length == 0 && isNewAccount && !SaveMerge.HasPlayed(here),
            HasAnswer: answer is not null && problem is null,
            HasText: there is not null,
            HasProgress: answer is { hasRestorableState: true },
            IsForced: isForced,
            HasRun: here.activeRun.runInProgress
                && (handover is null || !handover.IsLeftBehind && await GoesOn(save.Continues, here.activeRun)),
            HasEndedHere: handover is { HasEndedHere: true },
            HasNewerRun: handover is { IsFurtherThere: true },
            PrefersCopy: prefersCopy,
            IsFirstOfLink: AccountRestartCoordinator.IsLinkBootCloudOverwriteSkipPending(uid)
        );
        PullDecision decision = facts.Decide();
        if (decision == PullDecision.Merge && there is not null && await IsPaidUnheard(there.activeRun))
            PaidRun.Know(there.activeRun);
        return new(save, uid, facts)
        {
            IsStrangers = isStrangers,
            Answer = answer,
            Problem = problem,
            There = there,
            IsNeededLater = decision == PullDecision.Skip && handover is { HasEndedThere: true },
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

    /// <summary>
    /// Returns whether the save stays, but the player has learnt or won something elsewhere that opens more of his
    /// camp.
    /// </summary>
    public bool Carry()
    {
        Deed();
        (int lessons, int stage) = Reached(save);
        return Decision == PullDecision.Keep && !facts.HasRun && (lessons > _before.Lessons || stage > _before.Stage);
    }

    /// <summary>
    /// What the server gets in place of the other save when the game closes, before that was put in place here. Null if
    /// the other one must stay there. The save here stays as it is.
    /// </summary>
    public GameSaveData? JoinForServer() =>
        Decision is PullDecision.Merge or PullDecision.Skip && !IsNeededLater
            ? Join(save.CreateGameDataSnapshot())
            : null;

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
    /// Both saves as one: merged, or the one here with what was won elsewhere, if that is all that counts of the other.
    /// </summary>
    /// <param name="here">May be changed.</param>
    GameSaveData Join(GameSaveData here)
    {
        GameSaveData there = There!, // The decision was made for it.
            both = here;
        if (Decision == PullDecision.Merge)
            both = SaveMerge.MergeIncomingSnapshotWithAuthorityGuard(here, there, keepsRunEnd: !IsStrangers);
        else
            GainsMerge.Merge(there, here);
        // Not marked, the other save comes again.
        if (!IsNeededLater)
            both.local.serverCopy.MarkTaken(Answer!.updatedAtUtc); // It has brought the other save.
        return both;
    }

    /// <summary>
    /// Puts the account's save in place, made from the server's answer and, if it fits, the save here.
    /// </summary>
    void Establish()
    {
        if (IsStrangers)
            save.ChangeOwner(uid);
        if (Decision == PullDecision.Merge)
            Merge();
        ServerSnapshot.Apply(Answer, appliesHighest: true, uid);
        save.StampLocalOwnerUid(uid, writeToDisk: false);
        save.MarkInitialized();
        save.SaveGame();
        if (facts.IsForced)
            AccountRestartCoordinator.ClearForceCloudPullPending($"applied_{Decision}");
    }

    void Merge()
    {
        LocalData here = save.Local;
        // On a new device, the player finds the settings that he has chosen elsewhere.
        bool keepsSettings = save.LocalOwnerUid == uid;
        if (keepsSettings)
            PreferredLanguage.Keep();
        save.Replace(Join(save.Checkpoints.ToKeep()));
        if (keepsSettings)
            DeviceMerge.KeepSettings(here, save.Local);
    }

    void Keep()
    {
        if (!facts.HasRun)
            ServerSnapshot.Apply(Answer, appliesHighest: true, uid);
        Own();
    }

    void Skip()
    {
        Join(save.CurrentGameData);
        // The server has refused the last copy from here. Now it takes one in place of the other save.
        if (!IsNeededLater)
            save.Copies.Want();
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
}
