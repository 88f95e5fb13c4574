using System.Net.Http.Headers;
using System.Text;
using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// All requests to the server go through here. Each carries two tokens: one proves who is asking, the other which
/// program. If the server refuses one of them, the request is sent again with a new one. An answer only reaches the
/// account that asked for it: if another one is playing by then, the wait is cancelled.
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

    /// <summary>Adds a header to each request to that function, unless its value is null at that moment.</summary>
    internal void AddHeader(string endpointName, string name, Func<string?> value) =>
        _headers[endpointName] = (name, value);

    /// <param name="request">Null for a function that needs no input.</param>
    /// <exception cref="BackendApiException">The server refused.</exception>
    /// <exception cref="BackendCallException">There was no usable answer.</exception>
    /// <exception cref="OperationCanceledException">Another account plays by now.</exception>
    public Task<TResponse> PostAsync<TRequest, TResponse>(string endpointName, TRequest? request, CancellationToken ct)
        where TRequest : class
        where TResponse : class, new() => CallAsync<TResponse>(new(endpointName, HttpMethod.Post, request), ct);

    public Task<TResponse> GetAsync<TResponse>(string endpointName, CancellationToken ct)
        where TResponse : class, new() => CallAsync<TResponse>(new(endpointName, HttpMethod.Get, null), ct);

    /// <summary>Returns the text of the answer, even if it is a refusal.</summary>
    public async Task<string> PostRawAsync<TRequest>(string endpointName, TRequest? request, CancellationToken ct)
        where TRequest : class =>
        TextOf(endpointName, await SendGuardedAsync(new(endpointName, HttpMethod.Post, request), ct));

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
        var call = new Call(endpointName, HttpMethod.Post, request);
        return TextOf(
            endpointName,
            await SendWithAuthRetryAsync(call, explicitIdToken, appCheckToken, asker: null, ct)
        );
    }

    /// <summary>
    /// Reads an answer, and throws for a refusal. Only the text decides which it is, not the HTTP status.
    /// </summary>
    internal static T ParseEnvelope<T>(string endpointName, long status, string raw)
        where T : class, new()
    {
        BackendEnvelope<T> envelope = ReadEnvelope<T>(endpointName, status, TextOf(endpointName, (status, raw)))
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

    /// <summary>Null if the text is the JSON word null.</summary>
    /// <exception cref="BackendCallException">
    /// The text isn't an answer of the server. It may come from a proxy on the way.
    /// </exception>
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

    /// <summary>Sends once. If the server can't be reached, the status is 0 and the text empty.</summary>
    protected virtual async Task<(long Status, string Text)> SendOnceAsync(
        string url,
        string httpMethod,
        string? jsonBody,
        string idToken,
        string? appCheckToken,
        CancellationToken ct
    )
    {
        // The value is read here on the game's thread; Request() runs on another one.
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
            // Even a request without input needs a content, because the content type belongs to its headers.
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

    async Task<TResponse> CallAsync<TResponse>(Call call, CancellationToken ct)
        where TResponse : class, new()
    {
        (long status, string raw) = await SendGuardedAsync(call, ct);
        return ParseEnvelope<TResponse>(call.Endpoint, status, raw);
    }

    /// <summary>Sends in the name of the account that is signed in.</summary>
    async Task<(long Status, string Text)> SendGuardedAsync(Call call, CancellationToken ct)
    {
        var asker = new Asker(_idTokenProvider.CurrentUid, AccountScopedCacheCoordinator.CurrentGeneration);
        EnsureRequestAccountUnchanged(call.Endpoint, asker);
        Task<string?> idToken = _idTokenProvider.GetAsync(forceRefresh: false, ct),
            appCheckToken = _appCheck.GetAsync(call.Endpoint, ct);
        await Task.WhenAll(idToken, appCheckToken);
        EnsureRequestAccountUnchanged(call.Endpoint, asker);
        if (await idToken is not { Length: > 0 } proof)
            throw new BackendCallException(call.Endpoint, 0, "There is no proof of who plays.");
        (long, string Text) reply = await SendWithAuthRetryAsync(call, proof, await appCheckToken, asker, ct);
        if (call.Request is { } request && !ServerConnection.IsOfServer(reply.Text))
            Game.Own<RewardRefresh>().ReadAfterLost(request);
        return reply;
    }

    /// <summary>Sends, and replaces a token that the server refuses, each of the two at most once.</summary>
    /// <param name="asker">
    /// Null if the identity token belongs to an account that isn't signed in here. Such a token can't be renewed.
    /// </param>
    async Task<(long Status, string Text)> SendWithAuthRetryAsync(
        Call call,
        string idToken,
        string? appCheckToken,
        Asker? asker,
        CancellationToken ct
    )
    {
        string url = BackendEndpoints.Url(call.Endpoint);
        string? body = call.Request is null ? null : Game.Own<WireJson>().Write(call.Request);
        bool canRenewIdentity = asker is not null,
            canRenewAppCheck = true;
        while (true)
        {
            (long Status, string Text) reply = await Exchange();
            // Checked first: this refusal may come as a 401 too, and a new identity token wouldn't help.
            if (reply.Status > 399 && IsAppCheckRefusal(reply.Text))
            {
                string? other = canRenewAppCheck ? await _appCheck.RecoverAsync(appCheckToken, ct) : null;
                if (other is null)
                    return reply;
                appCheckToken = other;
                canRenewAppCheck = false;
            }
            else if (reply.Status == 401 && canRenewIdentity)
            {
                string? renewed = await _idTokenProvider.GetAsync(forceRefresh: true, ct);
                if (string.IsNullOrEmpty(renewed))
                    return reply;
                idToken = renewed;
                canRenewIdentity = false;
            }
            else
                return reply;
        }

        async Task<(long, string)> Exchange()
        {
            ct.ThrowIfCancellationRequested();
            if (asker is not null)
                EnsureRequestAccountUnchanged(call.Endpoint, asker);
            (long, string) reply = await SendOnceAsync(url, call.Method.Method, body, idToken, appCheckToken, ct);
            if (asker is not null)
                EnsureRequestAccountUnchanged(call.Endpoint, asker);
            return reply;
        }
    }

    /// <summary>Throws when the account that began the request no longer plays here, or is about to leave.</summary>
    void EnsureRequestAccountUnchanged(string endpointName, Asker asker)
    {
        AccountScopedCacheCoordinator.ThrowIfLeft(asker.Generation);
        // A failure, not a cancellation: if the change to another account fails, the same player goes on here, and his
        // screens must hear that there was no answer.
        if (asker.Uid is not { Length: > 0 } uid || uid != _idTokenProvider.CurrentUid)
            throw new BackendCallException(endpointName, 0, AccountChanged);
        bool isLeaving = AccountScopedCacheCoordinator.IsOver,
            isGameOfAnother = _idTokenProvider.SessionUid is { Length: > 0 } player && player != uid;
        if ((!isLeaving && !isGameOfAnother) || OtherAccount.MayAsk(endpointName, uid))
            return;
        if (isLeaving)
            throw new OperationCanceledException("Another account plays in the next game.");
        throw new BackendCallException(endpointName, 0, "Game session and Firebase account do not match.");
    }

    /// <summary>The text of a reply. Throws if it is empty, since the server always says something.</summary>
    static string TextOf(string endpointName, (long Status, string Text) reply) =>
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

    /// <param name="Endpoint">The name of the server's function.</param>
    /// <param name="Request">Null for a function that needs no input.</param>
    sealed record Call(string Endpoint, HttpMethod Method, object? Request);

    /// <summary>The account that began a request.</summary>
    /// <param name="Generation">Grows whenever another account begins to play.</param>
    sealed record Asker(string? Uid, int Generation);

    /// <summary>The part of an answer that says why it is a refusal.</summary>
    sealed class Refusal
    {
        public bool ok = false;
        public BackendErrorBody? error = null;
    }
}
