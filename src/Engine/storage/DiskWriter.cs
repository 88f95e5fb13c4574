namespace Engine;

/// <summary>Does its work beside the game, one piece after the other in the order in which they were given.</summary>
public sealed class DiskWriter
{
    readonly Lock _lock = new();
    Task _last = Task.CompletedTask;

    /// <summary>
    /// Completes when everything that was given so far is on the device, or has failed. A game that awaits such a piece
    /// goes on with it in its next step.
    /// </summary>
    public Task Finished
    {
        get
        {
            lock (_lock)
                return _last;
        }
    }

    /// <summary>
    /// Waits for all that was given, before the program ends or reads what it has written. A disk that hangs holds up
    /// nobody for long.
    /// </summary>
    public void Finish()
    {
        const int LongestWaitSeconds = 10;
        Finished.Wait(TimeSpan.FromSeconds(LongestWaitSeconds));
    }

    /// <summary>A failed write is told by its own task and keeps nothing else from being written.</summary>
    public Task Write(SafeFile file, string text) => Enqueue(() => file.Write(text));

    public Task Enqueue(Action work)
    {
        var done = new TaskCompletionSource();
        lock (_lock)
            _last = _last.ContinueWith(
                _ => Do(work, done),
                CancellationToken.None,
                TaskContinuationOptions.None,
                TaskScheduler.Default
            );
        return done.Task;
    }

    static void Do(Action work, TaskCompletionSource done)
    {
        try
        {
            work();
        }
        catch (Exception problem)
        {
            done.SetException(problem);
            return;
        }
        done.SetResult();
    }
}
