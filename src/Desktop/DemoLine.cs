using System.Diagnostics;
using Engine;
using OutGame.Backend;

/// <summary>
/// In a demo the time stands still while an answer is due, or each machine would show something else.
/// </summary>
sealed class DemoLine : ServerLine
{
    static readonly TimeSpan _patience = TimeSpan.FromSeconds(20);

    readonly ServerConnection _connection;
    long? _since;
    int _slow;

    public DemoLine(Clock clock)
    {
        Clock = clock;
        _connection = Game.Of<ServerConnection>();
        _connection.Line = this;
    }

    /// <summary>
    /// Whether an answer is due. Ask in each turn: an answer that doesn't come within 20 seconds is given up, and one
    /// that is slow on purpose doesn't count.
    /// </summary>
    public bool LookForDue()
    {
        if (_connection.UnderWay <= Volatile.Read(ref _slow))
            _since = null;
        else
            _since ??= Stopwatch.GetTimestamp();
        return _since is { } since && Stopwatch.GetElapsedTime(since) < _patience;
    }

    protected override async Task Wait(HttpRequestMessage request, double seconds, CancellationToken ct)
    {
        Interlocked.Increment(ref _slow);
        try
        {
            await base.Wait(request, seconds, ct);
        }
        finally
        {
            Interlocked.Decrement(ref _slow);
        }
    }
}
