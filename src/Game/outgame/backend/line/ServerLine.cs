namespace OutGame.Backend;

/// <summary>
/// Passes requests to the server. For tests and trials it can imitate a bad network: no connection, slow answers, lost
/// requests or answers, requests that arrive twice. In normal play it changes nothing.
/// </summary>
public class ServerLine
{
    const int Remembered = 100;

    readonly Lock _lock = new();
    readonly Queue<ServerCall> _calls = new();

    /// <summary>Measures how slow answers are.</summary>
    public TimeProvider Clock { get; init; } = TimeProvider.System;

    public bool IsCut { get; set; }

    /// <summary>Answers to use for some functions, by their names. These requests never reach the server.</summary>
    public IReadOnlyDictionary<string, string>? Instead { get; set; }

    /// <summary>The functions that the settings below apply to; null for all functions.</summary>
    public IReadOnlyCollection<string>? Troubled { get; set; }

    /// <summary>Each request is refused, without reaching the server.</summary>
    public bool IsRefusing { get; set; }

    /// <summary>How long each answer is held back.</summary>
    public double DelaySeconds { get; set; }

    /// <summary>How many of the next requests are lost before they reach the server.</summary>
    public int LostRequests { get; set; }

    /// <summary>How many of the next answers are lost, although the server has done what was asked.</summary>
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
            bool isTroubled = Troubled?.Contains(FunctionOf(request)) != false;
            if (isTroubled && LostRequests > 0)
            {
                LostRequests--;
                await Wait(request, double.PositiveInfinity, ct);
            }
            if (IsCut)
                throw new HttpRequestException("The line is cut.");
            answer = await Ask(http, request, isTroubled, ct);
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

    /// <summary>Called when a request has ended, with or without an answer.</summary>
    protected internal virtual void Answered() { }

    protected virtual HttpResponseMessage Refuse(string function) =>
        new() { Content = new StringContent("""{"ok":true,"data":{"ok":false,"error":"INVALID_ARGUMENT"}}""") };

    /// <summary>Gets the answer from the server, unless a setting replaces it.</summary>
    async Task<HttpResponseMessage> Ask(
        HttpClient http,
        HttpRequestMessage request,
        bool isTroubled,
        CancellationToken ct
    )
    {
        string function = FunctionOf(request);
        if (isTroubled && IsRefusing)
            return Refuse(function);
        if (Instead?.GetValueOrDefault(function) is { } told)
            return new() { Content = new StringContent(told) };
        if (isTroubled && IsDouble)
            (await http.SendAsync(await Copy(request, ct), ct)).Dispose();
        return await http.SendAsync(request, ct);
    }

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

    /// <summary>Copies a request, because the same object can't be sent twice.</summary>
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
