using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Gathers what happens in a run: shells, quests, achievements, blessings and cards. The server hears of it as a whole
/// when the run ends, or when the player closes the game and may go on at another machine. Each report is kept until
/// the server has it, even if the game is killed.
/// </summary>
public static partial class RunSessionReportBuffer
{
    /// <summary>
    /// How many ended runs are remembered. One of them may still go on, if the power failed before the save knew of its
    /// end.
    /// </summary>
    const int RunsThatMayGoOn = 4;

    static RunReportFile File => Game.Own<RunReportFile>();
    static PersistedState State => File.State;

    /// <summary>Whether a report is open.</summary>
    public static bool HasAnyActive => State.active.HasValidIdentity;

    public static bool HasActiveFor(string uid, string runId) =>
        HasAnyActive && State.active.uid == uid && State.active.runId == runId;

    /// <summary>
    /// Opens the report of a run, or goes on with it. An open report of another run is closed, and waits for the
    /// server.
    /// </summary>
    /// <param name="continues">
    /// How often the run was continued. Each time the reports are counted from another thousand, since another machine
    /// may have counted its own from 1.
    /// </param>
    public static void BeginRun(string uid, string runId, int continues = 0)
    {
        const int ReportsElsewhere = 1000;
        if (uid.Length == 0 || runId.Length == 0)
        {
            Log.Warning($"[RunReportBuffer] BeginRun needs a player and a run: uid=\"{uid}\" runId=\"{runId}\"");
            return;
        }
        if (HasActiveFor(uid, runId))
            return;
        CloseActive("auto_rollover");
        State.active = new()
        {
            uid = uid,
            runId = runId,
            reportSeq = continues * ReportsElsewhere,
            startedAtUnixMs = NowUnixMs,
            updatedAtUnixMs = NowUnixMs,
            eventShellDropKeys = [.. State.toldRuns.Find(run => run.runId == runId)?.dropKeys ?? []],
        };
        File.Write();
    }

    /// <returns>Null when there was nothing to report.</returns>
    public static Report? FinalizeActive(string runResult)
    {
        if (HasAnyActive && runResult.Length > 0)
            State.active.runResult = runResult;
        Report? closed = CloseActive(runResult);
        File.Write();
        return closed;
    }

    /// <summary>Forgets a report that the server has, or will never take.</summary>
    public static void AcknowledgePending(string uid, string runId, int reportSeq)
    {
        if (
            State.pendingReports.RemoveAll(report =>
                report.uid == uid && report.runId == runId && report.reportSeq == reportSeq
            ) > 0
        )
            File.Write();
    }

    /// <summary>Copies of the closed reports, in order.</summary>
    public static List<Report> SnapshotPendingForUid(string uid) =>
        [.. State.pendingReports.Where(report => report.uid == uid).Select(Game.Own<WireJson>().Copy)];

    /// <summary>Null when the server has the report.</summary>
    internal static Report? FindPending(string uid, string idempotencyKey) =>
        State.pendingReports.Find(report =>
            report.uid == uid
            && RunSessionReportDispatcher.BuildIdempotencyKey(report.runId, report.reportSeq) == idempotencyKey
        );

    /// <summary>Shells of this account that the server hasn't counted yet.</summary>
    public static int GetUnsettledEventShellDropTotal()
    {
        string uid = AuthRuntimeContext.Uid;
        int total = State.active.uid == uid ? State.active.eventShellDropTotal : 0;
        foreach (Report report in State.pendingReports)
            if (report.uid == uid)
                total += report.eventShellDropTotal;
        return total;
    }

    /// <summary>Whether the open report, or an earlier one of its run, has counted the shells of that drop.</summary>
    public static bool HasShells(string dropKey) => State.active.eventShellDropKeys.Contains(dropKey);

    public static bool HasPendingShells(string uid) =>
        State.pendingReports.Exists(report => report.uid == uid && report.eventShellDropTotal > 0);

    public static void PersistNow() => File.Write();

    static long NowUnixMs => Game.Current.Clock.GetUtcNow().ToUnixTimeMilliseconds();

    static Report? CloseActive(string reason)
    {
        Report closed = State.active;
        if (!closed.HasValidIdentity)
            return null;
        State.active = new();
        if (closed.IsEmpty)
            return null;
        closed.reportSeq += NextNumber(closed.runId);
        closed.updatedAtUnixMs = NowUnixMs;
        State.pendingReports.Add(closed);
        State.toldRuns.RemoveAll(run => run.runId == closed.runId);
        State.toldRuns.Add(new() { runId = closed.runId, dropKeys = [.. closed.eventShellDropKeys] });
        if (State.toldRuns.Count > RunsThatMayGoOn)
            State.toldRuns.RemoveAt(0);
        Log.Info(
            $"[RunReportBuffer] finalize({reason}): waits for the server "
                + $"runId={DurableOutboundQueue.UidSuffix(closed.runId)} seq={closed.reportSeq} "
                + $"shell={closed.eventShellDropTotal} quest={closed.questDeltas.Count} "
                + $"achv={closed.achievementEntries.Count} bless={closed.blessDiscoveredIds.Count}"
        );
        return closed;
    }

    /// <summary>The number of the run's next report, counted from 1.</summary>
    static int NextNumber(string runId)
    {
        const int RunsKept = 16;
        int known = State.seqRunIds.IndexOf(runId);
        if (known >= 0)
            return ++State.seqValues[known];
        State.seqRunIds.Add(runId);
        State.seqValues.Add(1);
        if (State.seqRunIds.Count > RunsKept)
        {
            State.seqRunIds.RemoveAt(0);
            State.seqValues.RemoveAt(0);
        }
        return 1;
    }
}
