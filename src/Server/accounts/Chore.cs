namespace Server;

/// <summary>Work that comes back as long as the server runs.</summary>
sealed class Chore : IAsyncDisposable
{
    readonly CancellationTokenSource _ends = new();
    readonly Task _work;

    /// <param name="first">After the start.</param>
    /// <param name="rest">Between two times.</param>
    public Chore(
        string name,
        TimeSpan first,
        TimeSpan rest,
        Func<CancellationToken, Task> work,
        ServerSettings settings
    ) =>
        // Not on the thread of whoever starts it: a game ends before its server does.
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
