using System.Text;
using Engine;

namespace OutGame.Backend;

/// <summary>Carries single requests to a server and back, beside the game: the first one alone compiles code for a tenth of a second.</summary>
public sealed class ServerConnection(HttpClient http, Clock clock)
{
    /// <summary>Tells in which order the requests were sent: they may overtake each other.</summary>
    public static readonly HttpRequestOptionsKey<long> Number = new("number");

    int _underWay;
    long _sent, _answers;

    public ServerLine Line { get; set; } = new() { Clock = clock };

    /// <summary>How this device is connected.</summary>
    public Func<NetworkReach> Network { get; set; } = static () => NetworkReach.LocalNetwork;

    /// <summary>How many still wait for their answer.</summary>
    public int UnderWay => Volatile.Read(ref _underWay);

    /// <summary>How often the server has answered at all.</summary>
    public long Answers => Volatile.Read(ref _answers);

    /// <summary>It answers with records, also when it refuses or fails. Anything else was written by somebody on the way.</summary>
    public static bool IsOfServer(string text) => text.StartsWith('{');

    /// <summary>Without any answer the status is 0: no connection, or none in time.</summary>
    /// <param name="make">Called beside the game too.</param>
    public Task<ServerReply> Send(Func<HttpRequestMessage> make, TimeSpan timeout, CancellationToken ct)
    {
        var answered = new TaskCompletionSource<ServerReply>();
        long number = ++_sent;
        Interlocked.Increment(ref _underWay);
        Task.Run(async () =>
        {
            try
            {
                using HttpRequestMessage request = make();
                request.Options.Set(Number, number);
                answered.SetResult(await Exchange(request, timeout, ct));
            }
            catch (OperationCanceledException) { answered.SetCanceled(ct); }
            catch (Exception problem) { answered.SetException(problem); }
            // Last, so that whoever waits for 0 finds the answer with the game already.
            finally { Interlocked.Decrement(ref _underWay); }
        }, CancellationToken.None);
        return answered.Task;
    }

    async Task<ServerReply> Exchange(HttpRequestMessage request, TimeSpan timeout, CancellationToken ct)
    {
        using (var late = new CancellationTokenSource(timeout, clock))
        using (var ended = CancellationTokenSource.CreateLinkedTokenSource(late.Token, ct))
            try
            {
                using HttpResponseMessage answer = await Line.Send(http, request, ended.Token);
                string text = Encoding.UTF8.GetString(await answer.Content.ReadAsByteArrayAsync(ended.Token));
                if (IsOfServer(text)) Interlocked.Increment(ref _answers);
                return new((int)answer.StatusCode, text, Header(answer, "X-Game-Daily-Reset"), Header(answer, "X-Game-Time-Utc-Ms"));
            }
            catch (Exception problem) when (problem is HttpRequestException or IOException || problem is OperationCanceledException && !ct.IsCancellationRequested)
            {
                return new(0, "", null, null);
            }
    }

    static string? Header(HttpResponseMessage answer, string name) =>
        answer.Headers.TryGetValues(name, out IEnumerable<string>? values) ? string.Join(',', values) : null;
}

/// <param name="DailyReset">As the header says it; so is the time.</param>
public readonly record struct ServerReply(int Status, string Text, string? DailyReset, string? ServerTime);
