namespace OutGame.Analytics;

/// <summary>Runs, the camp between them, and how strong the player is.</summary>
public static partial class RetentionTelemetry
{
    /// <summary>
    /// Writes down how strong the player is: once for each visit, and again whenever that has changed. Returns the id
    /// of the newest such snapshot.
    /// </summary>
    public static string? SnapshotState() =>
        Guard(
            static () =>
            {
                // After an account's first days nothing is written about it any more.
                if (!Core.IsDetailWindowOpen || RetentionReading.Read(Core.OwnerUid) is not { } now)
                    return State.SnapshotId;
                string fingerprint = now.Fingerprint;
                if (Core.CurrentVisitId == State.SnapshotVisitId && fingerprint == State.Fingerprint)
                    return State.SnapshotId;
                string id = Core.NewSnapshotId();
                RtEmitOutcome outcome = Core.EmitState(
                    snapshotId: id,
                    runId: now.RunId,
                    stageKey: now.StageKey,
                    highestStageKey: now.HighestStageKey,
                    astraAtk: now.AstraAtk,
                    astraHp: now.AstraHp,
                    characterId: now.CharacterId,
                    characterRank: now.CharacterRank,
                    authority: now.Authority
                );
                if (outcome != RtEmitOutcome.Sent)
                    return State.SnapshotId;
                if (now.Slots is not null)
                    Core.EmitLoadout(id, now.Slots, RetentionReading.LoadoutAuthority);
                State.SnapshotId = id;
                State.Fingerprint = fingerprint;
                State.SnapshotVisitId = Core.CurrentVisitId;
                return id;
            },
            nameof(SnapshotState),
            fallback: State.SnapshotId
        );

    /// <summary>The hero has become stronger, or wears something else.</summary>
    public static void OnGrowthChanged() => SnapshotState();

    public static void OnCampArrived() =>
        Guard(
            static () =>
            {
                Core.OnCampArrived();
                EndWait(State.CampLoadWait, RtWaitResult.Success, errorCode: null);
                State.CampLoadWait = null;
                State.RunId = null;
                SnapshotState();
            },
            nameof(OnCampArrived)
        );

    /// <summary>Called at each stage of a run. Only the first one begins the run.</summary>
    public static void OnRunStageBegin() =>
        Guard(
            static () =>
            {
                if (RunReading.NewestId is not { } run)
                    return;
                Core.OnPlayStarted();
                if (run == State.RunId)
                    return;
                Begin(run, RtRunPhase.Start);
                if (State.PendingEntryOp is not { } entry)
                    return;
                Core.EmitAction(
                    entry,
                    RtActionPhase.Confirmed,
                    result: "started",
                    reason: null,
                    RtAuthority.ClientObserved,
                    runIdOverride: run
                );
                State.PendingEntryOp = null;
            },
            nameof(OnRunStageBegin)
        );

    public static void OnRunResumed() =>
        Guard(
            static () =>
            {
                if (RunReading.NewestId is not { } run)
                    return;
                Core.OnPlayStarted();
                Begin(run, RtRunPhase.Resume);
            },
            nameof(OnRunResumed)
        );

    /// <param name="phase">One of <see cref="RtRunPhase"/>. Only the first end of a run counts.</param>
    /// <param name="captureBossHp">Whether to tell how much its boss had left.</param>
    public static void OnRunEnded(string phase, bool captureBossHp) =>
        Guard(
            () =>
            {
                if (RunReading.NewestId is not { } run)
                    return;
                string result = phase is RtRunPhase.Death or RtRunPhase.Abandon or RtRunPhase.Clear
                    ? phase
                    : RtRunResult.Unobserved;
                Core.EmitRun(
                    run,
                    phase,
                    stageKey: RunReading.StageKey,
                    floor: RunReading.Floor,
                    result: result,
                    elapsedMs: run == State.RunId ? NowMs - State.RunStartMs : null,
                    bossRemainingPct: captureBossHp ? RunReading.BossRemainingPct : null,
                    snapshotId: State.SnapshotId,
                    authority: RtAuthority.ClientObserved
                );
            },
            nameof(OnRunEnded)
        );

    /// <param name="runResult">"clear", "death", "give_up" or "camp".</param>
    public static void OnRunResultFinalized(string runResult)
    {
        string? phase = runResult switch
        {
            "clear" => RtRunPhase.Clear,
            "death" => RtRunPhase.Death,
            "give_up" or "camp" => RtRunPhase.Abandon,
            _ => null,
        };
        if (phase is not null)
            OnRunEnded(phase, captureBossHp: false);
    }

    // An entry that its run confirms.

    /// <summary>The next run that begins confirms this entry.</summary>
    public static void SetPendingEntryOp(RtOp? op) => State.PendingEntryOp = op;

    public static RtOp? PeekPendingEntryOp() => State.PendingEntryOp;

    /// <summary>Forgets the entry. The caller then cancels it himself.</summary>
    public static RtOp? TakePendingEntryOp()
    {
        RtOp? op = State.PendingEntryOp;
        State.PendingEntryOp = null;
        return op;
    }

    // An upgrade that the server confirms, perhaps much later.

    /// <summary>Remembers a purchase until its message has a key.</summary>
    public static void SetPendingAstraOp(RtOp? op) => State.PendingAstraOp = op;

    public static RtOp? TakePendingAstraOp()
    {
        RtOp? op = State.PendingAstraOp;
        State.PendingAstraOp = null;
        return op;
    }

    public static void BindPendingAstraOp(string uid, string idempotencyKey) =>
        Guard(
            () =>
            {
                if (TakePendingAstraOp() is { } op)
                    Core.RegisterOpKey($"{uid}|{idempotencyKey}", op);
            },
            nameof(BindPendingAstraOp)
        );

    public static void OnAstraUpgradeServerResult(string uid, string idempotencyKey, bool ok, string? error) =>
        Guard(
            () =>
            {
                if (Core.TryTakeOpByKey($"{uid}|{idempotencyKey}", out RtOp? op))
                    Core.EmitAction(
                        op,
                        ok ? RtActionPhase.Confirmed : RtActionPhase.Rejected,
                        result: ok ? "ok" : "fail",
                        reason: ok ? null : ReasonOf(error),
                        RtAuthority.ServerSnapshot,
                        runIdOverride: null
                    );
                if (ok)
                    SnapshotState();
            },
            nameof(OnAstraUpgradeServerResult)
        );

    static string ReasonOf(string? error) =>
        error == "ERR_NOT_ENOUGH_STAR_SEED" ? RtReason.Insufficient : RtReason.ServerRejected;

    static long NowMs => (long)Journal.Now.TotalMilliseconds;

    static void Begin(string run, string phase)
    {
        State.RunId = run;
        State.RunStartMs = NowMs;
        Core.EmitRun(
            run,
            phase,
            stageKey: RunReading.StageKey,
            floor: RunReading.Floor,
            result: null,
            elapsedMs: null,
            bossRemainingPct: null,
            snapshotId: SnapshotState(),
            authority: RtAuthority.ClientObserved
        );
    }
}
