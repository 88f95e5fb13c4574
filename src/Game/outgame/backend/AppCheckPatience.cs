/*
 * Gets App Check tokens without letting a slow or failing provider hold up a request for long.
 * GetAsync waits briefly for a token and RecoverAsync longer for a replacement, and both turn a
 * timeout or failure into null, while the caller's own cancellation still passes through. A task
 * that outlasts its wait is left running, and Ignore observes its later failure.
 */
using Engine;

namespace OutGame.Backend;

/// <summary>
/// Which program is calling matters less than that it calls: without a token in time, a request goes out without one.
/// </summary>
sealed class AppCheckPatience(IAppCheckTokenProvider provider)
{
    const int AppCheckTokenTimeoutMs = 500,
        AppCheckRecoveryTimeoutMs = 5000;

    public async Task<string?> GetAsync(string endpointName, CancellationToken ct)
    {
        Task<string?>? fetch = null;
        try
        {
            // The task is assigned inside the await so that the catch filter can look at it.
            // WaitAsync ends only the wait, not the fetch itself.
            string? token = await (fetch = provider.GetAsync(ct)).WaitAsync(
                TimeSpan.FromMilliseconds(AppCheckTokenTimeoutMs),
                Game.Current.Clock,
                ct
            );
            if (!string.IsNullOrEmpty(token))
                return token;
            Game.Own<Missing>().Tell(endpointName);
        }
        catch (TimeoutException) when (fetch is { IsCompleted: false })
        {
            // The fetch is still running here. A TimeoutException thrown by the provider itself
            // leaves a completed task, so it goes to the general catch instead.
            Ignore(fetch);
            Log.Warning(
                $"[app-check] token fetch timed out after {AppCheckTokenTimeoutMs}ms for endpoint={endpointName}; "
                    + $"proceeding without token (assuming enforce OFF)."
            );
        }
        catch (Exception problem) when (!ct.IsCancellationRequested)
        {
            Log.Warning($"[app-check] provider failed for endpoint={endpointName}: {problem.Message}");
        }
        return null;
    }

    /// <summary>Null unless there is another one than the refused one.</summary>
    public async Task<string?> RecoverAsync(string? rejectedToken, CancellationToken ct)
    {
        ct.ThrowIfCancellationRequested();
        Task<string?>? recovery = null;
        try
        {
            string? token = await (recovery = provider.RecoverAsync(rejectedToken, ct)).WaitAsync(
                TimeSpan.FromMilliseconds(AppCheckRecoveryTimeoutMs),
                Game.Current.Clock,
                ct
            );
            // Getting the refused token back counts as no recovery, just like getting none.
            return string.IsNullOrEmpty(token) || token == rejectedToken ? null : token;
        }
        catch (TimeoutException) when (recovery is { IsCompleted: false })
        {
            Ignore(recovery);
        }
        catch (Exception problem) when (!ct.IsCancellationRequested)
        {
            Log.Warning($"[app-check] recovery unavailable: {problem.GetType().Name}");
        }
        return null;
    }

    /// <summary>The task goes on by itself; nobody needs to hear how it ended.</summary>
    internal static void Ignore(Task task) =>
        task.ContinueWith(
            static failed => _ = failed.Exception,
            CancellationToken.None,
            TaskContinuationOptions.OnlyOnFaulted,
            TaskScheduler.Default
        );

    /// <summary>Every call of a game without tokens would say so.</summary>
    sealed class Missing
    {
        /// <summary>
        /// The interval covers all endpoints together; a warning names only the endpoint whose call
        /// logged it.
        /// </summary>
        static readonly TimeSpan _interval = TimeSpan.FromSeconds(30);

        TimeSpan? _told;
        int _untold;

        public void Tell(string endpointName)
        {
            TimeSpan now = Game.Current.Clock.SinceStart;
            // Before the first warning _told is null, which makes the comparison false, so the
            // first call logs. After a warning at 10 s, calls at 15 s and 39 s are only counted,
            // and one at 40 s logs with suppressed=2.
            if (now - _told < _interval)
            {
                _untold++;
                return;
            }
            Log.Warning(
                $"[app-check] token unavailable for endpoint={endpointName}; proceeding (assuming enforce "
                    + $"OFF).{(_untold > 0 ? $" suppressed={_untold}" : "")}"
            );
            (_told, _untold) = (now, 0);
        }
    }
}
