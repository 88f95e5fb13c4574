using Engine;
using OutGame.Auth;
using static EventAttemptPendingStore;

/// <summary>
/// Keeps the entries on this device, in a list for each account. Each change reads the list and writes it to the disk
/// without an await between, since several entries may be settled at the same time.
/// </summary>
static class EntryList
{
    /// <summary>
    /// So many entries are kept that the server hasn't charged. All others stay until they are settled.
    /// </summary>
    const int MostUncharged = 8;

    /// <summary>
    /// The oldest entry comes first. What the oldest releases have stored is left out: a single id, which doesn't say
    /// whether the run was won.
    /// </summary>
    public static List<PendingEventAttempt> All => StoredJson.Read<PendingListJson>(Key)?.items ?? [];

    /// <summary>Identifies this start of the game.</summary>
    public static string ThisStart => Game.Own<Start>().Id;

    public static string NewId => $"evt:{Guid.NewGuid():N}";

    static string Key => "event_attempt_pending:" + (AuthRuntimeContext.Uid is { Length: > 0 } uid ? uid : "anon");

    public static PendingEventAttempt? Find(string? id) => All.Find(entry => entry.attemptId == id);

    /// <summary>Does nothing if the list doesn't have the entry.</summary>
    public static void Change(string? id, Action<PendingEventAttempt> change)
    {
        List<PendingEventAttempt> all = All;
        if (all.Find(entry => entry.attemptId == id) is not { } known)
            return;
        change(known);
        Write(all);
    }

    public static void ChangeOrAdd(PendingEventAttempt entry, Action<PendingEventAttempt> change)
    {
        if (Find(entry.attemptId) is not null)
        {
            Change(entry.attemptId, change);
            return;
        }
        change(entry);
        Add(entry);
    }

    public static void Add(PendingEventAttempt added)
    {
        List<PendingEventAttempt> all = All;
        List<PendingEventAttempt> uncharged = all.FindAll(static entry => !entry.ServerTakesPrice);
        if (!added.ServerTakesPrice && uncharged.Count >= MostUncharged)
        {
            // Those with a reward to come are dropped last.
            PendingEventAttempt dropped = uncharged.Find(static entry => !entry.IsOwed) ?? uncharged[0];
            Log.Warning(
                $"[EventAttempt] legacy pending cap({MostUncharged}) exceeded; removing attempt={dropped.attemptId}"
            );
            all.Remove(dropped);
        }
        all.Add(added);
        Write(all);
    }

    /// <summary>Forgets an entry with which the server and the game have finished.</summary>
    public static void Forget(string id)
    {
        Forget(entry => entry.attemptId == id);
        ProgressSave progress = SaveLoadDataManager.Instance.Progress;
        if (progress.currentEventAttemptId == id)
            progress.currentEventAttemptId = "";
    }

    public static void Forget(Predicate<PendingEventAttempt> which)
    {
        List<PendingEventAttempt> all = All;
        if (all.RemoveAll(which) > 0)
            Write(all);
    }

    static void Write(List<PendingEventAttempt> all) => StoredJson.Write(Key, new PendingListJson { items = all });

    sealed class Start
    {
        public string Id { get; } = Guid.NewGuid().ToString("N");
    }
}
