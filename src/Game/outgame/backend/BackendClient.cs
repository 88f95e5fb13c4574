namespace OutGame.Backend;

/// <summary>Base of what asks the server about one subject: one line for each of its functions.</summary>
/// <param name="http">Null for the one that all share.</param>
public abstract class BackendClient(FirebaseHttpClient? http)
{
    protected FirebaseHttpClient Http { get; } = http ?? FirebaseHttpClient.Instance;

    /// <param name="request">Null for a function that needs no input.</param>
    protected Task<TResponse> Post<TResponse>(string function, object? request, CancellationToken ct) where TResponse : class, new() =>
        Http.PostAsync<object, TResponse>(function, request, ct);
}
