using Engine;
using OutGame.Auth;

/// <summary>
/// Remembers each entry into a special mode until the server has paid its reward or refunded its price. Every account
/// has its own list on this device. Each change reads the list and writes it to the disk without an await between,
/// since several entries may be settled at the same time.
/// <para>
/// There are two kinds of entries. "V2" in a name means those that the server charges and refunds. The other ones are
/// free, or the game has charged them itself, and the server only hears of them.
/// </para>
/// </summary>
public static partial class EventAttemptPendingStore
{
    const int MaxLegacyPending = 8;

    /// <summary>The newest entry of any mode.</summary>
    public static PendingEventAttempt? Current => Load().LastOrDefault();

    public static PendingEventAttempt? NewestOf(GameModeType mode) =>
        Load().FindLast(entry => entry.mode == $"{mode}" && !entry.IsOwed);

    /// <summary>The entry of the run that is being played, if the server has charged it.</summary>
    public static PendingEventAttempt? CurrentV2RunAttempt()
    {
        string named = SaveLoadDataManager.Instance.Progress.currentEventAttemptId;
        return Load()
            .FindLast(entry =>
                entry is { ServerTakesPrice: true, runStarted: true, cleared: false }
                && (named.Length > 0 ? entry.attemptId == named : !entry.refundRequested)
            );
    }

    public static PendingEventAttempt? Find(string attemptId) => Load().Find(entry => entry.attemptId == attemptId);

    public static void MarkV2RunStarted(string? attemptId) =>
        Change(attemptId, static entry => entry.runStarted |= entry.ServerTakesPrice);

    public static void MarkCleared(string attemptId) => Change(attemptId, static entry => entry.cleared = true);

    /// <summary>The victory doesn't count after all.</summary>
    public static void MarkLost(string attemptId) => Change(attemptId, static entry => entry.cleared = false);

    /// <summary>Adds the attempt if the list doesn't have it.</summary>
    public static void MarkCleared(PendingEventAttempt? attempt)
    {
        if (string.IsNullOrEmpty(attempt?.attemptId))
            return;
        if (Find(attempt.attemptId) is null)
        {
            List<PendingEventAttempt> entries = Load();
            attempt.cleared = true;
            Append(entries, attempt);
            Save(entries);
        }
        else
            MarkCleared(attempt.attemptId);
    }

    /// <summary>The reward of a checkpoint will be claimed again until the server has answered.</summary>
    public static void MarkOwed(PendingEventAttempt attempt, int checkpointFloor)
    {
        List<PendingEventAttempt> entries = Load();
        if (entries.Find(entry => entry.attemptId == attempt.attemptId) is { } known)
            known.owedCheckpointFloor = Math.Max(known.owedCheckpointFloor, checkpointFloor);
        else
        {
            attempt.owedCheckpointFloor = checkpointFloor;
            Append(entries, attempt);
        }
        Save(entries);
    }

    /// <summary>Forgets an attempt with which the server and the game have finished.</summary>
    public static void MarkResolved(string attemptId)
    {
        List<PendingEventAttempt> entries = Load();
        if (entries.RemoveAll(entry => entry.attemptId == attemptId) > 0)
            Save(entries);
        ProgressSave progress = SaveLoadDataManager.Instance.Progress;
        if (progress.currentEventAttemptId == attemptId)
            progress.currentEventAttemptId = "";
    }

    static string SessionId => Game.Own<Session>().Id;

    static string Uid => AuthRuntimeContext.Uid is { Length: > 0 } uid ? uid : "anon";

    static string PrefsKey => "event_attempt_pending:" + Uid;

    static string NewId => $"evt:{Guid.NewGuid():N}";

    /// <summary>
    /// Leaves out what the oldest releases have stored: a single id, which doesn't say whether the run was won.
    /// </summary>
    static List<PendingEventAttempt> Load() => StoredJson.Read<PendingListJson>(PrefsKey)?.items ?? [];

    static void Save(List<PendingEventAttempt> entries) =>
        StoredJson.Write(PrefsKey, new PendingListJson { items = entries });

    static void Change(string? attemptId, Action<PendingEventAttempt> change)
    {
        List<PendingEventAttempt> entries = Load();
        if (entries.Find(entry => entry.attemptId == attemptId) is not { } known)
            return;
        change(known);
        Save(entries);
    }

    /// <summary>
    /// Keeps only the last few entries that the server hasn't charged. Those with a reward to come are dropped last.
    /// </summary>
    static void Append(List<PendingEventAttempt> entries, PendingEventAttempt added)
    {
        entries.Add(added);
        while (entries.Count(static entry => !entry.ServerTakesPrice) > MaxLegacyPending)
        {
            int oldest = entries.FindIndex(entry =>
                entry is { ServerTakesPrice: false, IsOwed: false } && entry != added
            );
            if (oldest < 0)
                oldest = entries.FindIndex(static entry => !entry.ServerTakesPrice);
            Log.Warning(
                $"[EventAttempt] legacy pending cap({MaxLegacyPending}) exceeded; removing "
                    + $"attempt={entries[oldest].attemptId}"
            );
            entries.RemoveAt(oldest);
        }
    }
}
