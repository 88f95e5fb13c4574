using Engine;

/// <summary>
/// Runs that count for events of the server. It hears of all coins, also if the game is closed or has no line when the
/// run ends.
/// </summary>
public static partial class GenericEventRuntime
{
    static EventRunKeeper Keeper => Game.Own<EventRunKeeper>();

    /// <summary>Begins each run once, however often it is called.</summary>
    public static void BeginCurrentRun() => Keeper.BeginCurrentRun();

    /// <param name="result">"clear", "death", "camp" or "give_up".</param>
    public static Task SettleCurrentRunAsync(string result) => Keeper.SettleCurrentRun(result);

    /// <summary>
    /// Settles all runs of the account that have ended. Those that the server can't be told now wait for the next time.
    /// </summary>
    public static Task FlushPendingAsync(CancellationToken ct) => Keeper.FlushPending(ct);

    public static void RecordMinigameScore(int score) => Keeper.RecordMinigameScore(score);

    /// <summary>Ends runs that nobody can go on with.</summary>
    /// <returns>Whether there was one.</returns>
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

    /// <summary>The runs in their file. The oldest come first.</summary>
    public sealed class Ledger
    {
        public List<GenericEventRunSession> runs = [];
    }
}
