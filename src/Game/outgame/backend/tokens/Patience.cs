using Engine;

namespace OutGame.Backend;

/// <summary>Waits for tokens, but only for a limited time.</summary>
static class Patience
{
    /// <summary>Null if there is no token, if fetching it fails, or if it takes too long.</summary>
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

    /// <summary>Lets the task go on by itself, and keeps its failure from being reported as unobserved.</summary>
    public static void Ignore(Task task) =>
        task.ContinueWith(
            static failed => _ = failed.Exception,
            CancellationToken.None,
            TaskContinuationOptions.OnlyOnFaulted,
            TaskScheduler.Default
        );
}
