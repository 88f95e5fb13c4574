namespace Server;

/// <summary>A task that the server repeats for as long as it runs.</summary>
sealed class Chore : IAsyncDisposable
{
    readonly CancellationTokenSource _ends = new();
    readonly Task _work;

    /// <param name="first">How long after the start of the server the task runs for the first time.</param>
    /// <param name="rest">How long to wait before each repetition.</param>
    public Chore(
        string name,
        TimeSpan first,
        TimeSpan rest,
        Func<CancellationToken, Task> work,
        ServerSettings settings
    ) =>
        // Runs on the thread pool, not on the game's thread: a game inside which the server runs may end before it.
        _work = Task.Run(async () =>
        {
            try
            {
                for (TimeSpan wait = first; ; wait = rest)
                {
                    await Task.Delay(wait, _ends.Token);
                    try
                    {
                        await work(_ends.Token);
                    }
                    catch (Exception problem)
                        when (problem is not OperationCanceledException || !_ends.IsCancellationRequested)
                    {
                        settings.Warn($"[server] {name}", problem);
                    }
                }
            }
            catch (OperationCanceledException) { }
        });

    public async ValueTask DisposeAsync()
    {
        _ends.Cancel();
        await _work.ConfigureAwait(false);
        _ends.Dispose();
    }
}
