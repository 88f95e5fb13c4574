namespace OutGame.Backend;

/// <summary>Which blessings the player may be offered, and which he has seen.</summary>
public interface IBlessBackendClient
{
    /// <summary>Asks for the unlocked blessings. The answer is cached for a minute.</summary>
    Task<BlessUnlockResponseFb> GetUnlocksAsync(bool forceRefresh, CancellationToken ct);

    Task<BlessUnlockResponseFb> SetUnlockAsync(BlessSetUnlockRequest request, CancellationToken ct);
    Task<BlessUnlockResponseFb> SetDiscoveredAsync(BlessSetDiscoveredRequest request, CancellationToken ct);

    /// <summary>Drops the cached answer, so that the next call asks the server again.</summary>
    void InvalidateUnlocksCache();
}
