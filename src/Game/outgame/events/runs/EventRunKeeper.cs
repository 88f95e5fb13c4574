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
    readonly SecondTry _secondTry = new();

    /// <summary>How the runs of this start have ended. A run that is taken up again is removed.</summary>
    readonly Dictionary<string, string> _endings = [];

    Task _beginning = Task.CompletedTask;

    public GenericEventRuntime.Ledger? Ledger { get; private set; }

    /// <summary>The runs of the account. Its ledger was read before anything begins.</summary>
    public List<GenericEventRunSession> Runs =>
        Ledger?.runs ?? throw new InvalidOperationException("The ledger of events wasn't read yet.");

    /// <summary>The run whose events were begun last; empty as long as the ledger wasn't read for one.</summary>
    public string CurrentRun { get; private set; } = "";

    public static GenericEventRegistry Registry => GenericEventRegistry.Load();

    /// <summary>True while things that are picked up count for events.</summary>
    public bool IsPlaying =>
        CurrentRun.Length > 0
        && !_endings.ContainsKey(CurrentRun)
        && SaveLoadDataManager.Instance.ActiveRun is { runInProgress: true } run
        && run.runId == CurrentRun;

    public void BeginCurrentRun()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (save.ActiveRun is not { runInProgress: true, runId: { Length: > 0 } run })
            return;
        int floor = save.CurrentFloorInStage;
        // Each foe that falls asks for the run, and a file that is refused holds up the game every time.
        bool isUnreadable = Ledger is null && _secondTry.WasFor(run);
        if (
            !_secondTry.MayBegin(run, floor, hasBegun: CurrentRun == run || isUnreadable)
            || save.CurrentGameMode == GameModeType.Tutorial
            || save.CurrentStage is StageType.Camp or StageType.Tutorial
            || AuthRuntimeContext.Uid is not { Length: > 0 } uid
            || !HasReadyEvent()
        )
            return;
        _secondTry.Begin(run);
        try
        {
            Load(uid);
            if (CurrentRun != run)
            {
                CurrentRun = run;
                _endings.Remove(run);
            }
            _beginning = BeginEvents(uid, run, save.CurrentGameMode, floor);
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            Defer(run, floor, problem);
        }
    }

    public async Task SettleCurrentRun(string result)
    {
        if (CurrentRun.Length == 0)
            return;
        string run = CurrentRun;
        if (_beginning.IsCompleted && !HasUnsettled())
            return;
        _endings.TryAdd(run, EventRunEnd.Of(result));
        string ending = _endings[run];
        End();
        await _beginning;
        if (!HasUnsettled())
            return;
        // The begin may have added runs.
        End();
        await FlushPending(CancellationToken.None);

        bool HasUnsettled() => Runs.Exists(one => one.runId == run && !one.settled);

        void End()
        {
            foreach (GenericEventRunSession one in Runs.Where(one => one.runId == run && !one.settled))
                one.PrepareSettlement(ending);
            Save();
        }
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
        if (CurrentRun.Length == 0)
            return;
        bool isChanged = false;
        foreach (GenericEventRunSession run in Runs)
            if (run.runId == CurrentRun)
                isChanged |= run.RecordMinigameScore(score);
        if (isChanged)
            Save();
    }

    /// <summary>Doesn't wait for the disk.</summary>
    public void Save() => _file.Write(Ledger!); // Only a ledger that was read can be changed.

    public void Dispose() => _file.Dispose();

    static bool HasReadyEvent()
    {
        foreach (GenericEventResources one in Registry.resources)
            if (one.IsReady)
                return true;
        return false;
    }

    GenericEventRuntime.Ledger Load(string uid) => Ledger ??= _file.Read(uid);

    async Task BeginEvents(string uid, string run, GameModeType mode, int floor)
    {
        await _queue.WaitAsync();
        try
        {
            if (GenericEventRuntime.MarkAbandonedRuns(Runs, Resumable()))
                Save();
            await SettleWaiting(CancellationToken.None);
            ServerAnswer<GenericEventResponse> answer = await BackendClient.Ask(
                BackendClients.GenericEvent.GetActiveEventsAsync(CancellationToken.None, forceRefresh: false)
            );
            if (answer.Problem is { } silence)
                Defer(run, floor, silence);
            foreach (GenericEventStatus status in answer.Granted?.events ?? [])
            {
                // After a refusal the run still counts for the other events.
                Exception? refusal = await BeginEvent(uid, run, mode, status);
                if (refusal is not null)
                    Defer(run, floor, refusal);
            }
        }
        catch (Exception problem)
        {
            Defer(run, floor, problem);
        }
        finally
        {
            _queue.Release();
        }
    }

    /// <returns>Why the event couldn't begin; null when nothing went wrong.</returns>
    async Task<Exception?> BeginEvent(string uid, string run, GameModeType mode, GenericEventStatus status)
    {
        if (
            !status.active
            || !Registry.TryResolve(status.resourceId, status.currencyItemId, out GenericEventResources? resources)
        )
            return null;
        bool isForMode = status.participationEnabled && resources.MatchesParticipationMode(mode);
        if (!isForMode && !status.monsterDropEnabled)
            return null;
        GenericEventRunSession? session = Runs.Find(one => one.eventId == status.eventId && one.runId == run);
        if (session is null)
        {
            session = new()
            {
                ownerUserId = uid,
                part = PartHere(),
                eventId = status.eventId,
                runId = run,
                modeId = $"{mode}",
                trackParticipation = isForMode,
                status = status,
            };
            Runs.Add(session);
            SaveWithEnding(session);
        }
        bool hasBegunBefore = session.begun && _secondTry.WasFor(run);
        if (session.settled || hasBegunBefore)
            return null;
        await _file.Finish();
        ServerAnswer<object> begun = await BackendClient.Ask(Begin(session, status, CancellationToken.None));
        if (begun.Problem is null)
            SaveWithEnding(session);
        return begun.Problem;
    }

    /// <summary>The run may have ended while the server was asked about its events.</summary>
    void SaveWithEnding(GenericEventRunSession session)
    {
        if (_endings.TryGetValue(session.runId, out string? ending))
            session.PrepareSettlement(ending);
        Save();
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
            run.pickupKeys.Clear();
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
        var runs = new HashSet<string>(StringComparer.Ordinal) { CurrentRun };
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (save.ActiveRun.runInProgress)
            runs.Add(save.ActiveRun.runId);
        if (save.Continues.Waiting is { } waiting)
            runs.Add(waiting.activeRun.runId);
        return runs;
    }

    void Defer(string run, int floor, Exception problem)
    {
        Log.Warning("[GenericEvent] begin deferred: " + problem.Message);
        if (problem is not OperationCanceledException)
            _secondTry.Fail(run, floor);
    }
}
