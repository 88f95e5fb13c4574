/*
 * Calls the server's blessing functions by name and hands reads and changes the same cache, as all
 * of them answer with the same type.
 */
namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseBlessBackendClient(FirebaseHttpClient? http = null)
    : BackendClient(http),
        IBlessBackendClient
{
    /// <summary>
    /// The test passes only answers marked ok, so that a failed one isn't taken for the player's
    /// unlocks.
    /// </summary>
    readonly ReadCache<BlessUnlockResponseFb> _unlocksCache = new(TimeSpan.FromSeconds(60), static unlocks =>
        unlocks.ok
    );

    public Task<BlessUnlockResponseFb> GetUnlocksAsync(bool forceRefresh, CancellationToken ct) =>
        Read(_unlocksCache, "blessGetUnlocks", forceRefresh, ct);

    public Task<BlessUnlockResponseFb> SetUnlockAsync(BlessSetUnlockRequest request, CancellationToken ct) =>
        Change(_unlocksCache, "blessSetUnlock", request, ct);

    public Task<BlessUnlockResponseFb> SetDiscoveredAsync(BlessSetDiscoveredRequest request, CancellationToken ct) =>
        Change(_unlocksCache, "blessSetDiscovered", request, ct);

    public void InvalidateUnlocksCache() => _unlocksCache.Invalidate();
}
