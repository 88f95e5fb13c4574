namespace OutGame.Backend;

/// <summary>
/// Ends a request that takes too long. While the machine sleeps, no time passes for it: the answer still comes once the
/// machine is awake, and the player may have paid for it.
/// </summary>
sealed class AwakeLimit : IDisposable
{
    static readonly TimeSpan _second = TimeSpan.FromSeconds(1);

    readonly CancellationTokenSource _over = new();
    readonly ITimer _seconds;
    int _left;

    /// <param name="limit">In whole seconds; a part of one counts as a whole.</param>
    public AwakeLimit(TimeSpan limit, TimeProvider clock)
    {
        _left = (int)Math.Ceiling(limit.TotalSeconds);
        // After a sleep of any length, this rings once.
        _seconds = clock.CreateTimer(_ => Count(), null, _second, _second);
    }

    public CancellationToken Token => _over.Token;

    public void Dispose()
    {
        _seconds.Dispose();
        _over.Dispose();
    }

    void Count()
    {
        if (--_left != 0)
            return;
        try
        {
            _over.Cancel();
        }
        catch (ObjectDisposedException) { } // The answer has come at the same moment, on another thread.
    }
}
