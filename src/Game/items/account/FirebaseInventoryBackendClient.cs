/*
 * Reads and changes the account's items by calling server functions by name. Reads go through a
 * shared cache, and each answer is also handed to TimedChocolateService. Grants and uses both run
 * through Change, which replaces what the cache holds by the answer to the change.
 */
namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseInventoryBackendClient(FirebaseHttpClient? http = null)
    : BackendClient(http),
        IInventoryBackendClient
{
    /// <summary>Stores nothing: callers who ask at the same time share one answer, and later ones ask again.</summary>
    readonly ReadCache<InventoryResponse> _inventoryCache = new(TimeSpan.Zero);

    public async Task<InventoryResponse> GetInventoryAsync(bool forceRefresh, CancellationToken ct)
    {
        InventoryResponse answer = await Read(_inventoryCache, "inventoryGetInventory", forceRefresh, ct);
        TimedChocolateService.ApplyInventoryResponse(answer);
        return answer;
    }

    public Task<InventoryResponse> GrantItemsAsync(InventoryGrantRequest request, CancellationToken ct) =>
        Change("gameInventoryGrantItems", request, ct);

    public Task<InventoryResponse> ConsumeItemsAsync(InventoryConsumeRequest request, CancellationToken ct) =>
        Change("inventoryConsumeItems", request, ct);

    public void InvalidateReadCache() => _inventoryCache.Invalidate();

    async Task<InventoryResponse> Change(string function, object request, CancellationToken ct)
    {
        InventoryResponse answer = await Post<InventoryResponse>(function, request, ct);
        // Dropped even when the answer has no entries, since the change may have made the earlier
        // list outdated. If the post throws, the cache stays as it was.
        _inventoryCache.Invalidate();
        if (answer.entries is not null)
            _inventoryCache.Update(answer);
        return answer;
    }
}
