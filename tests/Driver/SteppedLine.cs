using OutGame.Backend;

/// <summary>
/// A line that keeps time with a game stepped by hand: what is sent in one step is answered before the next. For that,
/// each request stops here before it goes to the server, and again when the test wants it to be slow or lost. Between
/// two steps, <see cref="Exchange"/> lets them go on one by one, so that they arrive in the same order each time.
/// </summary>
public sealed class SteppedLine : ServerLine
{
    readonly List<Stop> _stops = [];
    double _now;

    /// <summary>
    /// Sets what happens to calls of the functions in <see cref="ServerLine.Troubled"/>. After <see cref="Refuse"/>,
    /// those are still the functions that were refused.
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
    /// Lets all requests go on whose time has come, in the order in which the game has sent them. Ends when each is
    /// answered, or is to be slow or lost.
    /// </summary>
    internal void Exchange(ServerConnection connection, double now)
    {
        lock (_stops)
        {
            _now = now;
            while (true)
            {
                WaitForServer(connection);
                if (_stops.Where(stop => stop.Until <= now).MinBy(stop => stop.Number) is not { } next)
                    return;
                _stops.Remove(next);
                next.Passed.SetResult();
            }
        }
    }

    /// <summary>Waits until each request that is under way has been answered or has stopped.</summary>
    void WaitForServer(ServerConnection connection)
    {
        const int PatienceSeconds = 30;
        int seconds = 0;
        while (connection.UnderWay > _stops.Count)
        {
            // Second by second: a program that was stopped for a while has waited for one only.
            if (!Monitor.Wait(_stops, TimeSpan.FromSeconds(1)))
                seconds++;
            if (seconds == PatienceSeconds)
                throw new TimeoutException("The server doesn't answer.");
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

    /// <summary>A request that waits here.</summary>
    /// <param name="Until">When it may go on, on the game's clock.</param>
    /// <param name="Passed">Lets it go on.</param>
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
