using Engine;
using OutGame.Auth;
using OutGame.IAP;

namespace OutGame.Backend;

/// <summary>
/// How the game asks the server: by <see cref="Ask"/>, or by <see cref="Pay"/> for what costs or gives something. It is
/// also the base of the clients, which have one line for each function of a subject.
/// </summary>
/// <param name="http">Null for the client that all share.</param>
public abstract class BackendClient(FirebaseHttpClient? http)
{
    protected FirebaseHttpClient Http { get; } = http ?? FirebaseHttpClient.Instance;

    /// <summary>
    /// Waits for a request without throwing when it fails: the answer says whether the server has granted it, refused
    /// it, or not replied. Only if another account is playing by then, the wait is cancelled, because the player who
    /// asked has left.
    /// </summary>
    /// <param name="call">A line of a client, such as `BackendClients.Quest.GetDailyStatusAsync(ct)`.</param>
    /// <param name="showLoading">The player waits for the answer, and sees a wheel if it takes long.</param>
    public static async Task<ServerAnswer<T>> Ask<T>(Task<T> call, bool showLoading = false)
        where T : class?
    {
        ReadTicket asked = RewardSettlement.CaptureReadTicket();
        using var wait = new SlowWait(SlowWait.UsualSeconds, showLoading);
        ServerAnswer<T> answer;
        try
        {
            answer = new(await call, asked);
        }
        catch (Exception problem)
            when (problem is BackendApiException or BackendCallException or OperationCanceledException)
        {
            answer = new(problem, asked);
        }
        AccountScopedCacheCoordinator.ThrowIfLeft(asked.AccountGeneration);
        // A refusal without a reason isn't worth a warning: some functions answer so when there is nothing to give.
        if (answer is { Problem: not null and not OperationCanceledException } or { Refused.Length: > 0 })
            Log.Warning($"[server] {answer}");
        return answer;
    }

    /// <summary>Sends a request whose answer only says that it is done.</summary>
    public static Task<ServerAnswer<object>> Ask(Task call, bool showLoading = false)
    {
        return Ask(Done(), showLoading);

        async Task<object> Done()
        {
            await call;
            return call;
        }
    }

    /// <summary>
    /// Asks for something that costs or gives something. If the answer is lost and the player tries again, the request
    /// still counts once. Without any answer, all that it may have changed is read anew.
    /// </summary>
    /// <param name="request">The `idempotencyKey` of the request is filled in, unless it has one.</param>
    /// <param name="wish">
    /// Names what the player wants, so that a second try is recognised. By default, all fields of the request do that.
    /// </param>
    /// <param name="newKey">The key of a first try. A repeated one keeps its old key.</param>
    public static Task<ServerAnswer<TAnswer>> Pay<TRequest, TAnswer>(
        TRequest request,
        Func<TRequest, CancellationToken, Task<TAnswer>> call,
        bool showLoading = false,
        string? wish = null,
        string? newKey = null
    )
        where TRequest : class
        where TAnswer : class?
    {
        Payments all = Game.Own<Payments>();
        return all.Pay(all.Open(request, wish, newKey), () => call(request, CancellationToken.None), showLoading);
    }

    /// <param name="request">Null for a function that needs no input.</param>
    protected Task<TResponse> Post<TResponse>(string function, object? request, CancellationToken ct)
        where TResponse : class, new() => Http.PostAsync<object, TResponse>(function, request, ct);

    /// <summary>Like <see cref="Post"/>, but returns null for a refusal instead of throwing.</summary>
    protected async Task<TResponse?> PostOrNothing<TResponse>(string function, object? request, CancellationToken ct)
        where TResponse : class
    {
        string raw = await Http.PostRawAsync(function, request, ct);
        return FirebaseHttpClient.ReadEnvelope<TResponse>(function, 0, raw) is { ok: true } envelope
            ? envelope.data
            : null;
    }

    /// <summary>Calls a function that needs no input, unless the cache has an answer that is new enough.</summary>
    protected Task<TResponse> Read<TResponse>(
        ReadCache<TResponse> cache,
        string function,
        bool forceRefresh,
        CancellationToken ct
    )
        where TResponse : class, new() =>
        // Other callers may be waiting for the same answer, so this one must not cancel the request.
        cache.GetAsync(() => Post<TResponse>(function, null, CancellationToken.None), forceRefresh, ct);

    /// <summary>
    /// Tells the limited offers when a purchase went through, or when the player couldn't afford it: both decide what
    /// he is offered next.
    /// </summary>
    /// <param name="cannotPay">The server's error for a player who can't afford it.</param>
    protected static async Task<T> Sell<T>(Task<T> purchase, string cannotPay)
        where T : class?
    {
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        T answer = await purchase;
        string? refused = answer is null ? "" : Refusals.In(answer);
        if (refused is null || refused == cannotPay)
            LimitedPackageCampService.NotifyCommerceStateChanged(account);
        return answer;
    }

    /// <summary>Sends a change whose answer is the new state, which is kept as if it had just been read.</summary>
    protected async Task<TResponse> Change<TResponse>(
        ReadCache<TResponse> cache,
        string function,
        object request,
        CancellationToken ct
    )
        where TResponse : class, new()
    {
        TResponse answer = await Post<TResponse>(function, request, ct);
        cache.Update(answer);
        return answer;
    }
}
