using Engine;

/// <summary>
/// Counts runs for the events that the server defines. The server hears of all collected coins, even if the game is
/// offline or closed when the run ends.
/// <para/>
/// <see cref="EventRunKeeper"/> tells the server of a run and of its end. What the run has brought for each event is in
/// a <see cref="GenericEventRunSession"/>, which also says how many coins the day still allows.
/// </summary>
public static partial class GenericEventRuntime
{
    static EventRunKeeper Keeper => Game.Own<EventRunKeeper>();

    /// <summary>Tells the server that the run has begun. Does nothing more once it knows that for all events.</summary>
    public static void BeginCurrentRun() => Keeper.BeginCurrentRun();

    /// <param name="result">"clear", "death", "camp" or "give_up".</param>
    public static Task SettleCurrentRunAsync(string result) => Keeper.SettleCurrentRun(result);

    /// <summary>
    /// Settles all runs of the account that have ended. If the server can't be reached, they wait for the next call.
    /// </summary>
    public static Task FlushPendingAsync(CancellationToken ct) => Keeper.FlushPending(ct);

    public static void RecordMinigameScore(int score) => Keeper.RecordMinigameScore(score);

    /// <summary>Ends all runs that the player can't continue any more.</summary>
    /// <returns>Whether there were any.</returns>
    public static bool MarkAbandonedRuns(List<GenericEventRunSession> runs, ICollection<string> resumableRunIds)
    {
        bool isChanged = false;
        foreach (GenericEventRunSession run in runs)
        {
            if (run.settled || run.IsWaiting || resumableRunIds.Contains(run.runId))
                continue;
            if (run.begun)
                run.PrepareSettlement(EventRunEnd.Left);
            // The server has never heard of it.
            else
                run.settled = true;
            isChanged = true;
        }
        return isChanged;
    }

    /// <summary>Lists each event whose drops count in this run, for the gauge.</summary>
    public static void GetMonsterDropProgress(List<MonsterDropProgress> results)
    {
        results.Clear();
        if (Keeper.CountingRun is not { } current)
            return;
        List<GenericEventRunSession> runs = Keeper.Runs;
        foreach (GenericEventRunSession run in runs)
        {
            bool counts =
                run.runId == current && run.HasMonsterDropProgress && !run.status.HasEnded(DailyResetPolicy.NowUtcMs);
            if (counts && !Has(results, run.eventId) && EventRunKeeper.Registry.Find(run.status) is { } resources)
                results.Add(new(run.eventId, resources, run.GetMonsterDropDisplayCount(runs), run.status.dailyDropCap));
        }
    }

    static bool Has(List<MonsterDropProgress> results, string eventId)
    {
        foreach (MonsterDropProgress one in results)
            if (one.eventId == eventId)
                return true;
        return false;
    }

    /// <summary>The runs in their file. The oldest come first.</summary>
    public sealed class Ledger
    {
        public List<GenericEventRunSession> runs = [];
    }

    public readonly record struct MonsterDropProgress(
        string eventId,
        GenericEventResources resources,
        int count,
        int cap
    );
}
