namespace Server;

/// <summary>Work that comes back as long as the server runs.</summary>
sealed class Chore : IAsyncDisposable
{
    readonly CancellationTokenSource _ends = new();
    readonly Task _work;

    /// <param name="first">How long after the start the work is done first.</param>
    /// <param name="rest">How long it rests between two times.</param>
    public Chore(
        string name,
        TimeSpan first,
        TimeSpan rest,
        Func<CancellationToken, Task> work,
        ServerSettings settings
    ) =>
        // The work needs a thread of its own: a game ends before its server does.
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
