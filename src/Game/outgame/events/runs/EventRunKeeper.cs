using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Tells the server when a run begins that counts for its events, and how it has ended. Each event of a run has a
/// <see cref="GenericEventRunSession"/> in the ledger, which is on the disk before the server is asked. One task at a
/// time works on the ledger, in the order of <see cref="_queue"/>, but the fight may add to it during each await.
/// </summary>
sealed class EventRunKeeper : IDisposable
{
    const int SettledKept = 32;

    readonly SemaphoreSlim _queue = new(1, 1);
    readonly EventLedgerFile _file = new();
    GenericEventRuntime.Ledger? _ledger;

    /// <summary>The newest run; null before the first one of this start.</summary>
    PlayedRun? _played;

    /// <summary>The runs of the account; none until its ledger was read, as the first one begins.</summary>
    public List<GenericEventRunSession> Runs => _ledger?.runs ?? [];

    public static GenericEventRegistry Registry => GenericEventRegistry.Load();

    /// <summary>The run for which things that are picked up count now.</summary>
    public string? CountingRun =>
        _played is { Ending: null } played
        && SaveLoadDataManager.Instance.ActiveRun is { runInProgress: true } run
        && run.runId == played.Id
            ? played.Id
            : null;

    /// <summary>Whether a run has ended of which the server hasn't heard that.</summary>
    public bool HasEnded
    {
        get
        {
            if (!Runs.Exists(static run => !run.settled))
                return false;
            HashSet<string> resumable = Resumable();
            return Runs.Exists(run => run.IsWaiting || !run.settled && !resumable.Contains(run.runId));
        }
    }

    public void BeginCurrentRun()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (save.ActiveRun is not { runInProgress: true, runId: { Length: > 0 } id })
            return;
        PlayedRun run = _played?.Id == id ? _played : new(id);
        if (
            !run.LacksEvents
            || save.CurrentGameMode == GameModeType.Tutorial
            || save.CurrentStage is StageType.Camp or StageType.Tutorial
            || AuthRuntimeContext.Uid is not { Length: > 0 } uid
            || !HasReadyEvent()
        )
            return;
        _played = run;
        run.Beginning = BeginEvents(uid, run, save.CurrentGameMode);
    }

    public async Task SettleCurrentRun(string result)
    {
        if (_played is not { } run)
            return;
        List<GenericEventRunSession> open = Runs.FindAll(one => one.runId == run.Id && !one.settled);
        if (run.Beginning.IsCompleted && open.Count == 0)
            return;
        string ending = run.End(EndOf(result));
        foreach (GenericEventRunSession one in open)
            one.PrepareSettlement(ending);
        // Without any, the ledger may still have to be read.
        if (open.Count > 0)
            Save();
        await run.Beginning;
        await FlushPending(CancellationToken.None);
    }

    public async Task FlushPending(CancellationToken ct)
    {
        if (AuthRuntimeContext.Uid is not { Length: > 0 } uid || !HasReadyEvent())
            return;
        await _queue.WaitAsync(ct);
        try
        {
            GenericEventRuntime.Ledger ledger = Load(uid);
            if (GenericEventRuntime.MarkAbandonedRuns(ledger.runs, Resumable()))
                Save();
            if (!ledger.runs.Exists(static run => run.IsWaiting))
                return;
            await SettleWaiting(ct);
            List<GenericEventRunSession> surplus =
            [
                .. ledger.runs.Where(static run => run.settled).SkipLast(SettledKept),
            ];
            ledger.runs.RemoveAll(surplus.Contains);
            Save();
        }
        finally
        {
            _queue.Release();
        }
    }

    public void RecordMinigameScore(int score)
    {
        bool isChanged = false;
        foreach (GenericEventRunSession run in Runs)
            if (run.runId == _played?.Id)
                isChanged |= run.RecordMinigameScore(score);
        if (isChanged)
            Save();
    }

    /// <summary>Doesn't wait for the disk.</summary>
    public void Save() => _file.Write(_ledger!); // Only a ledger that was read can be changed.

    public void Dispose() => _file.Dispose();

    static bool HasReadyEvent()
    {
        foreach (GenericEventResources one in Registry.resources)
            if (one.IsReady)
                return true;
        return false;
    }

    static string EndOf(string result) =>
        result switch
        {
            "clear" => EventRunEnd.Completed,
            "death" => EventRunEnd.Defeated,
            _ => EventRunEnd.Left,
        };

    GenericEventRuntime.Ledger Load(string uid) => _ledger ??= _file.Read(uid);

    /// <summary>Never fails.</summary>
    /// <returns>False when an event is missing that could still begin.</returns>
    async Task<bool> BeginEvents(string uid, PlayedRun run, GameModeType mode)
    {
        await _queue.WaitAsync();
        try
        {
            Load(uid);
            if (GenericEventRuntime.MarkAbandonedRuns(Runs, Resumable()))
                Save();
            await SettleWaiting(CancellationToken.None);
            GenericEventResponse told = await BackendClients.GenericEvent.GetActiveEventsAsync(
                CancellationToken.None,
                forceRefresh: false
            );
            bool isComplete = true;
            // After a refusal the run still counts for the other events.
            foreach (GenericEventStatus status in told.events)
                isComplete &= await BeginEvent(uid, run, mode, status);
            return isComplete;
        }
        catch (Exception problem)
        {
            Log.Warning("[GenericEvent] begin deferred: " + problem.Message);
            return false;
        }
        finally
        {
            _queue.Release();
        }
    }

    /// <returns>False when it is worth another try.</returns>
    async Task<bool> BeginEvent(string uid, PlayedRun run, GameModeType mode, GenericEventStatus status)
    {
        if (!status.active || Registry.Find(status) is not { } resources)
            return true;
        bool isForMode = status.participationEnabled && resources.MatchesParticipationMode(mode);
        if (!isForMode && !status.monsterDropEnabled)
            return true;
        GenericEventRunSession? session = Runs.Find(one => one.eventId == status.eventId && one.runId == run.Id);
        if (session is null)
        {
            session = new()
            {
                ownerUserId = uid,
                part = PartHere(),
                eventId = status.eventId,
                runId = run.Id,
                modeId = $"{mode}",
                trackParticipation = isForMode,
                status = status,
            };
            // The run may have ended while the server was asked about its events.
            if (run.Ending is { } ending)
                session.PrepareSettlement(ending);
            Runs.Add(session);
            Save();
        }
        if (session.settled)
            return true;
        await _file.Finish();
        ServerAnswer<object> begun = await BackendClient.Ask(Begin(session, status, CancellationToken.None));
        if (begun.Problem is null)
            Save();
        return begun.Problem is null || begun.IsForGood;
    }

    /// <summary>Settles one run after the other, the oldest first. The caller holds the queue.</summary>
    async Task SettleWaiting(CancellationToken ct)
    {
        foreach (GenericEventRunSession run in Runs.FindAll(static run => run.IsWaiting))
        {
            ct.ThrowIfCancellationRequested();
            await _file.Finish();
            // Somebody else is signed in by now. The next game of the run's own player settles it.
            if (run.ownerUserId != AuthRuntimeContext.Uid)
                return;
            ServerAnswer<object> told = await BackendClient.Ask(Settle(run, ct));
            ct.ThrowIfCancellationRequested();
            // Without a line, each of the others would only wait as long.
            if (told.IsOffline)
                return;
            if (told.Problem is { } problem)
            {
                if (problem is not BackendApiException { IsForGood: true, IsFeatureDisabledError: false })
                    continue;
                Log.Warning($"[GenericEvent] {run.eventId} refuses a run for good");
                run.settled = true;
            }
            // The keys only serve while things are picked up.
            run.pickupKeys = [];
            Save();
        }
    }

    static string PartHere() =>
        Continues.Used(SaveLoadDataManager.Instance.ActiveRun) is > 0 and var times
            ? string.Create(CultureInfo.InvariantCulture, $"+{times}")
            : "";

    static Task Begin(GenericEventRunSession run, GenericEventStatus status, CancellationToken ct) =>
        run.BeginAsync(status, run.modeId, run.runId, run.trackParticipation, ct);

    static async Task Settle(GenericEventRunSession run, CancellationToken ct)
    {
        if (!run.begun)
            await Begin(run, run.status, ct);
        await run.SettleAsync(run.pendingReason, ct);
    }

    HashSet<string> Resumable()
    {
        HashSet<string> runs = _played is { } played ? [played.Id] : [];
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (save.ActiveRun.runInProgress)
            runs.Add(save.ActiveRun.runId);
        if (save.Continues.Waiting is { } waiting)
            runs.Add(waiting.activeRun.runId);
        return runs;
    }
}
