using System.Net.Http.Headers;
using System.Text;
using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// The one road to the server. It proves who asks, and sends again with a new proof when the old one was refused. An
/// answer reaches only the account that asked: when another one plays by then, the wait is cancelled.
/// </summary>
public class FirebaseHttpClient
{
    const int DefaultTimeoutSeconds = 15;
    const string AccountChanged = "Account changed while the request was pending.";

    readonly IIdTokenProvider _idTokenProvider;
    readonly AppCheckPatience _appCheck;
    readonly TimeSpan _timeout;
    readonly Dictionary<string, (string Name, Func<string?> Value)> _headers = [];

    public FirebaseHttpClient(
        IIdTokenProvider idTokenProvider,
        IAppCheckTokenProvider appCheckTokenProvider,
        int timeoutSeconds
    )
    {
        _idTokenProvider = idTokenProvider;
        _appCheck = new AppCheckPatience(appCheckTokenProvider);
        _timeout = TimeSpan.FromSeconds(timeoutSeconds < 1 ? DefaultTimeoutSeconds : timeoutSeconds);
    }

    public static FirebaseHttpClient Instance =>
        Game.Own(static () =>
            new FirebaseHttpClient(
                new FirebaseAuthIdTokenProvider(),
                new OutGameAppCheckTokenProvider(),
                DefaultTimeoutSeconds
            )
        );

    public static void SetInstanceForTests(FirebaseHttpClient httpClient) => Game.Current.Add(httpClient);

    public static void ClearAuthTokenCachesForAccountBoundary(string reason) =>
        FirebaseAuthIdTokenProvider.ClearProcessCaches(reason);

    /// <summary>Sends a header along with each request to that function. Without a value there is no header.</summary>
    internal void AddHeader(string endpointName, string name, Func<string?> value) =>
        _headers[endpointName] = (name, value);

    /// <param name="request">Null for a function that needs no input.</param>
    /// <exception cref="BackendApiException">The server refused.</exception>
    /// <exception cref="BackendCallException">There was no usable answer.</exception>
    /// <exception cref="OperationCanceledException">Another account plays by now.</exception>
    public Task<TResponse> PostAsync<TRequest, TResponse>(string endpointName, TRequest? request, CancellationToken ct)
        where TRequest : class
        where TResponse : class, new() => CallAsync<TResponse>(endpointName, HttpMethod.Post, request, ct);

    public Task<TResponse> GetAsync<TResponse>(string endpointName, CancellationToken ct)
        where TResponse : class, new() => CallAsync<TResponse>(endpointName, HttpMethod.Get, null, ct);

    /// <summary>The answer as it came, also when it is a refusal.</summary>
    public async Task<string> PostRawAsync<TRequest>(string endpointName, TRequest? request, CancellationToken ct)
        where TRequest : class =>
        Present(endpointName, await SendGuardedAsync(endpointName, HttpMethod.Post, request, ct));

    /// <summary>Asks in the name of an account that isn't signed in here.</summary>
    public async Task<string> PostRawWithExplicitIdTokenAsync<TRequest>(
        string endpointName,
        TRequest? request,
        string explicitIdToken,
        CancellationToken ct
    )
        where TRequest : class
    {
        if (string.IsNullOrWhiteSpace(explicitIdToken))
            throw new BackendCallException(endpointName, 0, "The proof of the other account is empty.");
        string? appCheckToken = await _appCheck.GetAsync(endpointName, ct);
        return Present(
            endpointName,
            await SendWithAuthRetryAsync(
                endpointName,
                HttpMethod.Post,
                request,
                explicitIdToken,
                appCheckToken,
                asker: null,
                ct
            )
        );
    }

    /// <summary>What the server says counts more than the status under which it came.</summary>
    internal static T ParseEnvelope<T>(string endpointName, long status, string raw)
        where T : class, new()
    {
        Present(endpointName, (status, raw));
        BackendEnvelope<T> envelope = ReadEnvelope<T>(endpointName, status, raw)
            ?? throw new BackendCallException(endpointName, status, "envelope null");
        if (envelope.ok)
            return envelope.data ?? new T();
        string code = envelope.error?.code ?? "UNKNOWN";
        if (code == "APP_CHECK_REQUIRED")
            Log.Warning($"[app-check] server rejected endpoint={endpointName} with APP_CHECK_REQUIRED ({status}).");
        if (code == "ACCOUNT_BLOCKED")
            OutGame.Boot.ServerNotices.Instance.AccountRefused();
        if (code == "UNAUTHENTICATED")
            Log.Warning($"[auth] server rejected endpoint={endpointName} with UNAUTHENTICATED ({status}).");
        throw new BackendApiException(
            endpointName,
            status,
            code,
            envelope.error?.message ?? "no error message",
            raw,
            envelope.error?.details?.code
        );
    }

    /// <summary>Null only when the text says null.</summary>
    /// <exception cref="BackendCallException">The text may come from somebody on the way to the server.</exception>
    internal static BackendEnvelope<T>? ReadEnvelope<T>(string endpointName, long status, string raw)
        where T : class
    {
        try
        {
            return Game.Own<WireJson>().Read<BackendEnvelope<T>>(raw);
        }
        catch (WireJsonException problem)
        {
            throw new BackendCallException(endpointName, status, "envelope parse failed: " + problem.Message, problem)
            {
                IsAnswered = ServerConnection.IsOfServer(raw),
            };
        }
    }

    /// <summary>One exchange; a server that can't be reached is status 0 and an empty text.</summary>
    protected virtual async Task<(long Status, string Text)> SendOnceAsync(
        string url,
        string httpMethod,
        string? jsonBody,
        string idToken,
        string? appCheckToken,
        CancellationToken ct
    )
    {
        ct.ThrowIfCancellationRequested();
        // Asked here, because the request is made beside the game.
        string function = url[(url.LastIndexOf('/') + 1)..];
        string? value = _headers.TryGetValue(function, out (string Name, Func<string?> Value) header)
            ? header.Value()
            : null;
        ServerReply reply = await Game.Of<ServerConnection>().Send(Request, _timeout, ct);
        if (reply.Status is >= 200 and <= 299)
            DailyResetPolicy.ApplyServerHeaders(reply.DailyReset, reply.ServerTime, url);
        return (reply.Status, reply.Text);

        HttpRequestMessage Request()
        {
            // A request without input has a content, too, since the type stands in its headers.
            var request = new HttpRequestMessage(new HttpMethod(httpMethod), url)
            {
                Content = new ByteArrayContent(jsonBody is null or "{}" ? [] : Encoding.UTF8.GetBytes(jsonBody)),
            };
            request.Content.Headers.ContentType = new MediaTypeHeaderValue("application/json");
            request.Headers.TryAddWithoutValidation("X-Morvek-Commerce-Policy", "1");
            request.Headers.TryAddWithoutValidation("X-Morvek-App-Version", Application.Version);
            request.Headers.TryAddWithoutValidation("Authorization", "Bearer " + idToken);
            if (value is not null)
                request.Headers.TryAddWithoutValidation(header.Name, value);
            if (!string.IsNullOrEmpty(appCheckToken))
                request.Headers.TryAddWithoutValidation("X-Firebase-AppCheck", appCheckToken);
            return request;
        }
    }

    async Task<TResponse> CallAsync<TResponse>(
        string endpointName,
        HttpMethod method,
        object? request,
        CancellationToken ct
    )
        where TResponse : class, new()
    {
        (long status, string raw) = await SendGuardedAsync(endpointName, method, request, ct);
        return ParseEnvelope<TResponse>(endpointName, status, raw);
    }

    async Task<(long Status, string Text)> SendGuardedAsync(
        string endpointName,
        HttpMethod method,
        object? request,
        CancellationToken ct
    )
    {
        var asker = new Asker(_idTokenProvider.CurrentUid, AccountScopedCacheCoordinator.CurrentGeneration);
        EnsureRequestAccountUnchanged(endpointName, asker);
        Task<string?> idToken = _idTokenProvider.GetAsync(forceRefresh: false, ct),
            appCheckToken = _appCheck.GetAsync(endpointName, ct);
        await Task.WhenAll(idToken, appCheckToken);
        EnsureRequestAccountUnchanged(endpointName, asker);
        if (await idToken is not { Length: > 0 } proof)
            throw new BackendCallException(endpointName, 0, "There is no proof of who plays.");
        return await SendWithAuthRetryAsync(endpointName, method, request, proof, await appCheckToken, asker, ct);
    }

    /// <param name="asker">
    /// Null when the proof belongs to another account than the signed-in one. Such a proof can't be renewed.
    /// </param>
    async Task<(long Status, string Text)> SendWithAuthRetryAsync(
        string endpointName,
        HttpMethod method,
        object? request,
        string idToken,
        string? appCheckToken,
        Asker? asker,
        CancellationToken ct
    )
    {
        string url = BackendEndpoints.Url(endpointName);
        string? body = request is null ? null : Game.Own<WireJson>().Write(request);
        bool wasIdentityRefreshed = false,
            wasAppCheckRecovered = false;
        while (true)
        {
            ct.ThrowIfCancellationRequested();
            if (asker is not null)
                EnsureRequestAccountUnchanged(endpointName, asker);
            (long Status, string Text) reply = await SendOnceAsync(
                url,
                method.Method,
                body,
                idToken,
                appCheckToken,
                ct
            );
            if (asker is not null)
                EnsureRequestAccountUnchanged(endpointName, asker);

            // Looked for first: this refusal may come as a 401 too, and no new identity would cure it.
            if (reply.Status > 399 && IsAppCheckRefusal(reply.Text))
            {
                if (wasAppCheckRecovered)
                    return reply;
                wasAppCheckRecovered = true;
                string? other = await _appCheck.RecoverAsync(appCheckToken, ct);
                if (other is null)
                    return reply;
                appCheckToken = other;
            }
            else if (reply.Status == 401 && asker is not null && !wasIdentityRefreshed)
            {
                wasIdentityRefreshed = true;
                string? renewed = await _idTokenProvider.GetAsync(forceRefresh: true, ct);
                if (string.IsNullOrEmpty(renewed))
                    return reply;
                idToken = renewed;
            }
            else
                return reply;
        }
    }

    void EnsureRequestAccountUnchanged(string endpointName, Asker asker)
    {
        AccountScopedCacheCoordinator.ThrowIfLeft(asker.Generation);
        string? requestUid = asker.Uid;
        // The wait isn't cancelled: the way to another account can fail, and then the same player goes on.
        if (string.IsNullOrEmpty(requestUid) || requestUid != _idTokenProvider.CurrentUid)
            throw new BackendCallException(endpointName, 0, AccountChanged);
        bool isOver = AccountScopedCacheCoordinator.IsOver;
        string? session = _idTokenProvider.SessionUid;
        bool isHisGame = string.IsNullOrEmpty(session) || session == requestUid;
        if (isHisGame && !isOver)
            return;
        if (IsAskedOnTheWay(endpointName, requestUid))
            return;
        if (isOver)
            throw new OperationCanceledException("Another account plays in the next game.");
        throw new BackendCallException(endpointName, 0, "Game session and Firebase account do not match.");
    }

    /// <summary>During a change of the account, the game must ask these functions about the new one.</summary>
    static bool IsAskedOnTheWay(string endpointName, string uid) =>
        AccountRestartCoordinator.IsAccountTransitionActive()
        && AccountRestartCoordinator.TargetMatches(uid)
        && endpointName
            is "gameAuthBootstrapUser"
                or "authGetRestorableAccountSummary"
                or "authSwapToExistingUid"
                or "accountStatusGet"
                or "opsGetTermsConfig"
                or "opsGetMyProfile";

    static string Present(string endpointName, (long Status, string Text) reply) =>
        reply.Text.Length > 0
            ? reply.Text
            : throw new BackendCallException(endpointName, reply.Status, $"empty response (HTTP {reply.Status})")
            {
                IsAnswered = false,
            };

    static bool IsAppCheckRefusal(string text)
    {
        try
        {
            return Game.Own<WireJson>().Read<Refusal>(text) is { ok: false, error.code: "APP_CHECK_REQUIRED" };
        }
        catch (FormatException)
        {
            return false;
        }
    }

    /// <param name="Generation">Counts the accounts that have played.</param>
    sealed record Asker(string? Uid, int Generation);

    /// <summary>An envelope of which only the failure is of interest.</summary>
    sealed class Refusal
    {
        public bool ok = false;
        public BackendErrorBody? error = null;
    }
}
