using System.Diagnostics;
using Engine;
using OutGame.Backend;

/// <summary>
/// The line to the server in a demo. It knows whether an answer is due: until that comes the demo's time stands still,
/// or each machine would show something else.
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
    /// Whether the demo has to wait for an answer. It must be asked for each picture, since it measures how long that
    /// takes: after 20 seconds the demo goes on. Answers that the demo itself delays or loses don't count.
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
