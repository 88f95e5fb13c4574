using Engine;

namespace OutGame.Backend;

/// <summary>A proof that doesn't come in time keeps nobody waiting.</summary>
static class Patience
{
    /// <summary>Null also for one that fails, or comes too late.</summary>
    /// <param name="what">For the log.</param>
    public static async Task<string?> ForToken(
        Task<string?> fetch,
        TimeSpan limit,
        string what,
        CancellationToken ct = default
    )
    {
        try
        {
            return await fetch.WaitAsync(limit, Game.Current.Clock, ct);
        }
        catch (Exception problem) when (!ct.IsCancellationRequested)
        {
            Ignore(fetch);
            Log.Warning($"[auth] no {what}: {problem.GetType().Name}: {problem.Message}");
            return null;
        }
    }

    /// <summary>The task goes on by itself; nobody needs to hear how it ended.</summary>
    public static void Ignore(Task task) =>
        task.ContinueWith(
            static failed => _ = failed.Exception,
            CancellationToken.None,
            TaskContinuationOptions.OnlyOnFaulted,
            TaskScheduler.Default
        );
}
