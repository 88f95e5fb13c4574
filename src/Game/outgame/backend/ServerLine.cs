namespace OutGame.Backend;

/// <summary>
/// The line to the server. To see how the game takes it, the line can be cut, and made slow, lossy or double.
/// </summary>
public class ServerLine
{
    const int Remembered = 100;

    readonly Lock _lock = new();
    readonly Queue<ServerCall> _calls = new();

    /// <summary>Measures how slow answers are.</summary>
    public TimeProvider Clock { get; init; } = TimeProvider.System;

    public bool IsCut { get; set; }

    /// <summary>Texts that come in place of the functions' answers. The server never hears of the requests.</summary>
    public IReadOnlyDictionary<string, string>? Instead { get; set; }

    /// <summary>The functions that all following settings are meant for; null for all functions.</summary>
    public IReadOnlyCollection<string>? Troubled { get; set; }

    /// <summary>Nothing is granted. The server never hears of it.</summary>
    public bool IsRefusing { get; set; }

    /// <summary>How long each answer is on its way.</summary>
    public double DelaySeconds { get; set; }

    /// <summary>How many requests are lost before the server hears of them.</summary>
    public int LostRequests { get; set; }

    /// <summary>How many answers are lost, after the server has done what was asked.</summary>
    public int LostAnswers { get; set; }

    /// <summary>Each request arrives twice, and the game gets the second answer.</summary>
    public bool IsDouble { get; set; }

    /// <summary>The last calls, in the order of their answers.</summary>
    public IReadOnlyList<ServerCall> Calls
    {
        get
        {
            lock (_lock)
                return [.. _calls];
        }
    }

    internal async Task<HttpResponseMessage> Send(HttpClient http, HttpRequestMessage request, CancellationToken ct)
    {
        HttpResponseMessage? answer = null;
        try
        {
            await Begin(request, ct);
            string function = FunctionOf(request);
            bool isTroubled = Troubled?.Contains(function) != false;
            if (isTroubled && LostRequests > 0)
            {
                LostRequests--;
                await Wait(request, double.PositiveInfinity, ct);
            }
            if (IsCut)
                throw new HttpRequestException("The line is cut.");
            if (isTroubled && IsRefusing)
                answer = Refuse(function);
            else if (Instead?.GetValueOrDefault(function) is { } told)
                answer = new() { Content = new StringContent(told) };
            else
            {
                if (isTroubled && IsDouble)
                    (await http.SendAsync(await Copy(request, ct), ct)).Dispose();
                answer = await http.SendAsync(request, ct);
            }
            if (isTroubled && LostAnswers > 0)
            {
                LostAnswers--;
                await Wait(request, double.PositiveInfinity, ct);
            }
            else if (isTroubled && DelaySeconds > 0)
                await Wait(request, DelaySeconds, ct);
            return answer;
        }
        finally
        {
            Remember(new(FunctionOf(request), answer is null ? 0 : (int)answer.StatusCode));
        }
    }

    /// <summary>Called before the request leaves.</summary>
    protected virtual Task Begin(HttpRequestMessage request, CancellationToken ct) => Task.CompletedTask;

    protected virtual Task Wait(HttpRequestMessage request, double seconds, CancellationToken ct) =>
        Task.Delay(double.IsFinite(seconds) ? TimeSpan.FromSeconds(seconds) : Timeout.InfiniteTimeSpan, Clock, ct);

    /// <summary>One request less is under way.</summary>
    protected internal virtual void Answered() { }

    protected virtual HttpResponseMessage Refuse(string function) =>
        new() { Content = new StringContent("""{"ok":true,"data":{"ok":false,"error":"ERR_REFUSED"}}""") };

    // Every request has an address.
    static string FunctionOf(HttpRequestMessage request) => request.RequestUri!.Segments[^1];

    void Remember(ServerCall call)
    {
        lock (_lock)
        {
            _calls.Enqueue(call);
            if (_calls.Count > Remembered)
                _calls.Dequeue();
        }
    }

    /// <summary>A request can be sent only once.</summary>
    static async Task<HttpRequestMessage> Copy(HttpRequestMessage request, CancellationToken ct)
    {
        var copy = new HttpRequestMessage(request.Method, request.RequestUri)
        {
            Content = new ByteArrayContent(request.Content is { } body ? await body.ReadAsByteArrayAsync(ct) : []),
        };
        foreach ((string name, IEnumerable<string> values) in request.Headers)
            copy.Headers.TryAddWithoutValidation(name, values);
        copy.Content.Headers.ContentType = request.Content?.Headers.ContentType;
        return copy;
    }
}

/// <param name="Status">0 when no answer came.</param>
public readonly record struct ServerCall(string Function, int Status);
