using OutGame.Backend;

/// <summary>
/// A line that keeps time with a game stepped by hand: what is sent in one step is answered before the next.
/// </summary>
public sealed class SteppedLine : ServerLine
{
    readonly List<Stop> _stops = [];
    double _now;

    /// <summary>
    /// Goes for the functions in <see cref="ServerLine.Troubled"/>, which stay those of <see cref="Refuse"/>.
    /// </summary>
    /// <param name="lost">How many answers or requests, on a line that loses them.</param>
    public void Behave(LineState line, double slowSeconds = 1.5, int lost = 1)
    {
        DelaySeconds = line == LineState.Slow ? slowSeconds : 0;
        IsDouble = line == LineState.Twice;
        LostAnswers = line == LineState.Lost ? lost : 0;
        LostRequests = line == LineState.Unheard ? lost : 0;
        IsCut = line == LineState.Cut;
        IsRefusing = false;
    }

    /// <summary>From now on calls of these functions are refused, and no others.</summary>
    public void Refuse(params string[] functions)
    {
        Troubled = functions;
        IsRefusing = true;
    }

    /// <summary>
    /// Ends when all requests are answered, or are slow or lost by the test's own wish. One goes after the other, in
    /// the order in which the game has sent them.
    /// </summary>
    internal void Exchange(ServerConnection connection, double now)
    {
        const int PatienceSeconds = 30;
        lock (_stops)
        {
            _now = now;
            while (true)
            {
                int seconds = 0;
                while (connection.UnderWay > _stops.Count)
                {
                    // Second by second: a program that was stopped for a while has waited for one only.
                    if (!Monitor.Wait(_stops, TimeSpan.FromSeconds(1)))
                        seconds++;
                    if (seconds == PatienceSeconds)
                        throw new TimeoutException("The server doesn't answer.");
                }
                if (_stops.Where(stop => stop.Until <= now).MinBy(stop => stop.Number) is not { } next)
                    return;
                _stops.Remove(next);
                next.Passed.SetResult();
            }
        }
    }

    protected override void Answered()
    {
        lock (_stops)
            Monitor.Pulse(_stops);
    }

    protected override Task Begin(HttpRequestMessage request, CancellationToken ct) =>
        Wait(request, double.NegativeInfinity, ct);

    protected override Task Wait(HttpRequestMessage request, double seconds, CancellationToken ct)
    {
        lock (_stops)
        {
            request.Options.TryGetValue(ServerConnection.Number, out long number);
            var stop = new Stop(
                number,
                _now + seconds,
                new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously)
            );
            _stops.Add(stop);
            Monitor.Pulse(_stops);
            ct.Register(() =>
            {
                lock (_stops)
                    if (_stops.Remove(stop))
                        stop.Passed.SetCanceled(ct);
            });
            return stop.Passed.Task;
        }
    }

    sealed record Stop(long Number, double Until, TaskCompletionSource Passed);
}

/// <summary>What a line does with all that is sent over it.</summary>
public enum LineState
{
    Calm,
    Slow,

    /// <summary>Each request arrives twice.</summary>
    Twice,

    /// <summary>Answers are lost on their way back.</summary>
    Lost,

    /// <summary>Requests are lost before they arrive.</summary>
    Unheard,
    Cut,
}
