using OutGame.Backend;

/// <summary>
/// The line between the game and its server. It can be cut, slow, lossy or double. What is sent in one step is answered
/// before the next.
/// </summary>
public sealed class ServerLine(HttpMessageHandler server) : HttpMessageHandler
{
    readonly HttpMessageInvoker _server = new(server);
    readonly List<Stop> _stops = [];

    double _now;

    /// <summary>Nobody is at the other end.</summary>
    public bool IsCut { get; set; }

    /// <summary>How long each answer is on its way.</summary>
    public double DelaySeconds { get; set; }

    /// <summary>So many requests are lost before the server hears of them.</summary>
    public int LostRequests { get; set; }

    /// <summary>So many answers are lost, after the server has done what was asked.</summary>
    public int LostAnswers { get; set; }

    /// <summary>Each request arrives twice, and the game gets the second answer.</summary>
    public bool IsDouble { get; set; }

    /// <summary>The functions that were asked for, in their order.</summary>
    public List<string> Asked { get; } = [];

    /// <summary>
    /// Ends when all requests are answered, or are slow or lost by the test's own wish. One goes after the other, in the order
    /// in which the game has sent them.
    /// </summary>
    internal void Exchange(ServerConnection connection, double now)
    {
        const int PatienceSeconds = 30;
        while (true)
        {
            if (!SpinWait.SpinUntil(() => { lock (_stops) return connection.UnderWay <= _stops.Count; }, TimeSpan.FromSeconds(PatienceSeconds))) throw new TimeoutException("The server doesn't answer.");
            lock (_stops)
            {
                _now = now;
                if (_stops.Where(stop => stop.Until <= now).MinBy(stop => stop.Number) is not { } next) return;
                _stops.Remove(next);
                next.Passed.SetResult();
            }
        }
    }

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken ct)
    {
        await Wait(request, 0, ct);
        bool isLost, isAnswerLost;
        lock (_stops)
        {
            Asked.Add(request.RequestUri!.Segments[^1]); // A request has an address.
            isLost = LostRequests > 0 && LostRequests-- > 0;
            isAnswerLost = !isLost && LostAnswers > 0 && LostAnswers-- > 0;
        }
        if (isLost) await Wait(request, double.PositiveInfinity, ct);
        if (IsCut) throw new HttpRequestException("The line is cut.");
        byte[] body = request.Content is null ? [] : await request.Content.ReadAsByteArrayAsync(ct);
        if (IsDouble) (await _server.SendAsync(Copy(request, body), ct)).Dispose();
        HttpResponseMessage answer = await _server.SendAsync(Copy(request, body), ct);
        if (isAnswerLost) await Wait(request, double.PositiveInfinity, ct);
        else if (DelaySeconds > 0) await Wait(request, _now + DelaySeconds, ct);
        return answer;
    }

    Task Wait(HttpRequestMessage request, double until, CancellationToken ct)
    {
        lock (_stops)
        {
            request.Options.TryGetValue(ServerConnection.Number, out long number);
            var stop = new Stop(number, until, new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously));
            _stops.Add(stop);
            ct.Register(() =>
            {
                lock (_stops)
                    if (_stops.Remove(stop)) stop.Passed.SetCanceled(ct);
            });
            return stop.Passed.Task;
        }
    }

    /// <summary>A request can be sent only once.</summary>
    static HttpRequestMessage Copy(HttpRequestMessage request, byte[] body)
    {
        var copy = new HttpRequestMessage(request.Method, request.RequestUri) { Content = new ByteArrayContent(body) };
        foreach ((string name, IEnumerable<string> values) in request.Headers) copy.Headers.TryAddWithoutValidation(name, values);
        if (request.Content is { } content)
            foreach ((string name, IEnumerable<string> values) in content.Headers) copy.Content.Headers.TryAddWithoutValidation(name, values);
        return copy;
    }

    sealed record Stop(long Number, double Until, TaskCompletionSource Passed);
}
