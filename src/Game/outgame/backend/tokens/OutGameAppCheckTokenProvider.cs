/*
 * Hands requests on to AppCheckTokenProvider and keeps no state.
 */
namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class OutGameAppCheckTokenProvider : IAppCheckTokenProvider
{
    /// <summary>
    /// Cancelling counts only before the fetch starts; afterwards it runs on.
    /// </summary>
    public Task<string?> GetAsync(CancellationToken ct) =>
        ct.IsCancellationRequested
            ? Task.FromCanceled<string?>(ct)
            : AppCheckTokenProvider.GetTokenAsync(forceRefresh: false);

    public Task<string?> RecoverAsync(string? rejectedToken, CancellationToken ct) =>
        AppCheckTokenProvider.RecoverTokenAsync(rejectedToken, ct);
}
