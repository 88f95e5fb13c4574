using OutGame.Auth;

/// <summary>
/// One answer of the server beside the save of this device. <see cref="PullJudge"/> has found out what that means, and
/// changed nothing but the mark of the copies from here. <see cref="Carry"/> does what was decided, maybe later.
/// </summary>
public sealed class PulledSave(SaveLoadDataManager save, string uid, PullFacts facts, GameSaveData? there)
{
    readonly PullDecision _decision = facts.Decide();

    public SaveLoadDataManager Save => save;
    public string Uid => uid;
    public PullFacts Facts => facts;

    /// <summary>Whether the save here is another player's.</summary>
    public required bool IsStrangers { get; init; }

    /// <summary>
    /// Null when the server couldn't be reached. Its numbers count even if the save beside them can't be read.
    /// </summary>
    public required SaveSnapshotResponse? Answer { get; init; }

    /// <summary>Why the save in the answer can't be read; null if it can, or if there is none.</summary>
    public required string? Problem { get; init; }

    /// <summary>
    /// The other device's save in the answer. Decisions ask for it only if they need <see cref="PullFacts.HasText"/>.
    /// </summary>
    public GameSaveData There => there!; // Without a text they aren't made.

    /// <summary>
    /// Whether <see cref="TakeNumbers"/> has brought something that the player has learnt or won elsewhere, and that
    /// opens more of his camp.
    /// </summary>
    public bool HasOpenedMore { get; private set; }

    /// <inheritdoc cref="PullDecision.Replaces"/>
    public bool Replaces => _decision.Replaces(this);

    /// <inheritdoc cref="PullDecision.Carry"/>
    public PullEnd Carry() => _decision.Carry(this);

    /// <inheritdoc cref="PullDecision.JoinForServer"/>
    /// <remarks>Nothing of another player's save here gets into the one at the server.</remarks>
    public GameSaveData? JoinForServer() =>
        IsStrangers ? null : _decision.JoinForServer(this, save.CreateGameDataSnapshot());

    /// <summary>
    /// Takes over how far the player has come by the server's word, unless the save here is another player's. That can
    /// be done at any moment, also while the other save still has to wait.
    /// </summary>
    /// <param name="isSettled">
    /// Whether the save here stays, and no run is in progress. Then the number of cleared stages counts, too.
    /// </param>
    public void TakeNumbers(bool isSettled = false)
    {
        if (IsStrangers)
            return;
        (int lessons, int stage) = Reached();
        ServerSnapshot.Apply(Answer, appliesHighest: isSettled, isSettled ? uid : null);
        (int lessonsNow, int stageNow) = Reached();
        HasOpenedMore |= lessonsNow > lessons || stageNow > stage;
        // Without a text, the server has nothing that this save lacks.
        if (Answer is { json.Length: 0 })
            save.Local.serverCopy.MarkSeen(Answer.updatedAtUtc);
    }

    /// <summary>
    /// Called when all that counts of the other device's save is in this one. The server then takes this one in place
    /// of it.
    /// </summary>
    public void MarkSeen(GameSaveData both)
    {
        string sentAt = Answer!.updatedAtUtc; // It has brought the other save.
        both.local.serverCopy.MarkSeen(sentAt);
    }

    public void PutStrangersAside()
    {
        if (IsStrangers)
            save.ChangeOwner(uid);
    }

    /// <summary>Makes the save here the one of this account, with all that the server knows of the player.</summary>
    public PullEnd Establish()
    {
        ServerSnapshot.Apply(Answer, appliesHighest: true, uid);
        save.StampLocalOwnerUid(uid, writeToDisk: false);
        save.MarkInitialized();
        save.SaveGame();
        if (facts.IsForced)
            OpenChange.StopAwaiting("applied");
        return PullEnd.Established;
    }

    /// <summary>Keeps the save here, as the one of this account.</summary>
    public void Own()
    {
        save.StampLocalOwnerUid(uid, writeToDisk: false);
        KarmaVeterans.Excuse(uid, isKnownToServer: Answer is not null);
        save.SaveAccountSoon();
    }

    /// <summary>How far the player has come in what opens more of the camp.</summary>
    (int Lessons, int Stage) Reached() =>
        (LessonRecords.CountLearnt(save.Server), save.Server.highestNormalStageCleared);
}
