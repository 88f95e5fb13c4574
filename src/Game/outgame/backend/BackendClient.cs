using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>Base of what asks the server about one subject: one line for each of its functions.</summary>
/// <param name="http">Null for the one that all share.</param>
public abstract class BackendClient(FirebaseHttpClient? http)
{
    protected FirebaseHttpClient Http { get; } = http ?? FirebaseHttpClient.Instance;

    /// <param name="request">Null for a function that needs no input.</param>
    protected Task<TResponse> Post<TResponse>(string function, object? request, CancellationToken ct) where TResponse : class, new() =>
        Http.PostAsync<object, TResponse>(function, request, ct);

    /// <summary>Null where others fail because the server refuses.</summary>
    protected async Task<TResponse?> PostOrNothing<TResponse>(string function, object? request, CancellationToken ct) where TResponse : class
    {
        string raw = await Http.PostRawAsync(function, request, ct);
        return string.IsNullOrWhiteSpace(raw) ? null : Game.Own<WireJson>().Read<BackendEnvelope<TResponse>>(raw) is { ok: true } envelope ? envelope.data : null;
    }

    /// <summary>A question without input whose answer serves for a while.</summary>
    protected Task<TResponse> Read<TResponse>(ReadCache<TResponse> cache, string function, bool forceRefresh, CancellationToken ct) where TResponse : class, new() =>
        // Others may wait for the same answer, so it isn't this caller's to cancel.
        cache.GetAsync(() => Post<TResponse>(function, null, CancellationToken.None), forceRefresh, ct);

    /// <summary>A change whose answer is the new state, so that nobody need ask for it.</summary>
    protected async Task<TResponse> Change<TResponse>(ReadCache<TResponse> cache, string function, object? request, CancellationToken ct) where TResponse : class, new()
    {
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        TResponse answer = await Post<TResponse>(function, request, ct);
        if (account == AccountScopedCacheCoordinator.CurrentGeneration) cache.Update(answer);
        return answer;
    }
}
