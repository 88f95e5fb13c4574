using System.Text;
using Engine;

namespace OutGame.Backend;

/// <summary>
/// Carries single requests to a server and back. All of it happens beside the game: the first request alone would hold
/// it up for a tenth of a second.
/// </summary>
public sealed class ServerConnection(HttpClient http, Clock clock)
{
    /// <summary>The place of a request in the order of sending, since requests may overtake each other.</summary>
    public static readonly HttpRequestOptionsKey<long> Number = new("number");

    int _underWay;
    long _sent,
        _answers;

    public ServerLine Line { get; set; } = new() { Clock = clock };

    /// <summary>How this device is connected.</summary>
    public Func<NetworkReach> Network { get; set; } = static () => NetworkReach.LocalNetwork;

    /// <summary>
    /// All requests wait until this is complete. Otherwise they would slow down the drawing of the first picture.
    /// </summary>
    public Task Opens { get; init; } = Task.CompletedTask;

    /// <summary>
    /// The database of this device's own server, if the server can't start because that file can't be opened. Null
    /// otherwise, and again once the server has answered.
    /// </summary>
    public string? UnopenedFile { get; private set; }

    /// <summary>How many requests still wait for their answer.</summary>
    public int UnderWay => Volatile.Read(ref _underWay);

    /// <summary>How often the server has answered at all.</summary>
    public long Answers => Volatile.Read(ref _answers);

    /// <summary>
    /// Whether our server wrote this text. It always answers with a JSON object, even when it refuses or fails;
    /// anything else comes from a proxy or a login page on the way.
    /// </summary>
    public static bool IsOfServer(string text) => text.StartsWith('{');

    /// <summary>Sends a request. If no answer comes in time, the reply has the status 0.</summary>
    /// <param name="make">Creates the request. It isn't called on the game's thread.</param>
    public Task<ServerReply> Send(Func<HttpRequestMessage> make, TimeSpan timeout, CancellationToken ct)
    {
        long number = ++_sent;
        return Beside(
            async () =>
            {
                using HttpRequestMessage request = make();
                request.Options.Set(Number, number);
                return await Exchange(request, timeout, ct);
            },
            ct
        );
    }

    /// <summary>
    /// Downloads a file, such as a picture. Null if that fails or takes too long, or if the file is too big.
    /// </summary>
    /// <param name="isAllowed">Asked again for each address that the file has moved to.</param>
    public Task<byte[]?> Fetch(Uri address, Predicate<Uri> isAllowed, int mostBytes, TimeSpan timeout) =>
        Beside(
            async () =>
            {
                using var late = new AwakeLimit(timeout, clock);
                try
                {
                    return await Download(address, isAllowed, mostBytes, late.Token);
                }
                catch (Exception problem)
                    when (problem is HttpRequestException or IOException or OperationCanceledException)
                {
                    return null;
                }
            },
            CancellationToken.None
        );

    async Task<byte[]?> Download(Uri address, Predicate<Uri> isAllowed, int mostBytes, CancellationToken ct)
    {
        const int MostMoves = 3;
        Uri place = address;
        for (int moves = 0; moves <= MostMoves && isAllowed(place); moves++)
        {
            using HttpResponseMessage answer = await http.GetAsync(place, HttpCompletionOption.ResponseHeadersRead, ct);
            if ((int)answer.StatusCode is >= 300 and <= 399 && answer.Headers.Location is { } moved)
            {
                place = new(place, moved);
                continue;
            }
            bool isTooLong = answer.Content.Headers.ContentLength > mostBytes;
            return answer.IsSuccessStatusCode && !isTooLong ? await Read(answer, mostBytes, ct) : null;
        }
        return null;
    }

    /// <summary>Counts the bytes itself, since the length in the headers may be missing or wrong.</summary>
    static async Task<byte[]?> Read(HttpResponseMessage answer, int mostBytes, CancellationToken ct)
    {
        using var file = new MemoryStream();
        using Stream coming = await answer.Content.ReadAsStreamAsync(ct);
        byte[] part = new byte[1 << 14];
        while (await coming.ReadAsync(part, ct) is > 0 and var length)
        {
            file.Write(part, 0, length);
            if (file.Length > mostBytes)
                return null;
        }
        return file.ToArray();
    }

    Task<T> Beside<T>(Func<Task<T>> work, CancellationToken ct)
    {
        var answered = new TaskCompletionSource<T>();
        Interlocked.Increment(ref _underWay);
        Task.Run(
            async () =>
            {
                try
                {
                    await Opens.WaitAsync(ct);
                    answered.SetResult(await work());
                }
                catch (OperationCanceledException)
                {
                    answered.SetCanceled(ct);
                }
                catch (Exception problem)
                {
                    answered.SetException(problem);
                }
                // Comes last: once nothing is under way, the game has all answers.
                finally
                {
                    Interlocked.Decrement(ref _underWay);
                    Line.Answered();
                }
            },
            CancellationToken.None
        );
        return answered.Task;
    }

    async Task<ServerReply> Exchange(HttpRequestMessage request, TimeSpan timeout, CancellationToken ct)
    {
        using var late = new AwakeLimit(timeout, clock);
        using var ended = CancellationTokenSource.CreateLinkedTokenSource(late.Token, ct);
        try
        {
            using HttpResponseMessage answer = await Line.Send(http, request, ended.Token);
            string text = Encoding.UTF8.GetString(await answer.Content.ReadAsByteArrayAsync(ended.Token));
            if (IsOfServer(text))
                Interlocked.Increment(ref _answers);
            UnopenedFile = null;
            return new(
                (int)answer.StatusCode,
                text,
                Header(answer, "X-Game-Daily-Reset"),
                Header(answer, "X-Game-Time-Utc-Ms")
            );
        }
        catch (Exception problem)
            when (problem is HttpRequestException or IOException
                || (problem is OperationCanceledException && !ct.IsCancellationRequested)
            )
        {
            for (Exception? reason = problem; reason is not null; reason = reason.InnerException)
                if (reason is UnopenedFileException unopened)
                    UnopenedFile = unopened.File;
            return new(0, "", null, null);
        }
    }

    static string? Header(HttpResponseMessage answer, string name) =>
        answer.Headers.TryGetValues(name, out IEnumerable<string>? values) ? string.Join(',', values) : null;
}

/// <param name="DailyReset">The text of the header, like the time.</param>
public readonly record struct ServerReply(int Status, string Text, string? DailyReset, string? ServerTime);
