/*
 * Sends requests about events to the server and carries the answers into the inventory and the
 * shared catalogue. The list is read through the catalogue, which decides whether Call has to run;
 * claiming, beginning and settling go through Change, which runs Call and then hands the new
 * status to the catalogue. Call throws on an answer that fails its checks, before any balance is
 * applied.
 */
using System.Globalization;
using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseGenericEventBackendClient(FirebaseHttpClient? http = null)
    : BackendClient(http),
        IGenericEventBackendClient
{
    /// <summary>
    /// Call compares with this name to know whether the statuses are in the list or in the single
    /// field.
    /// </summary>
    const string ListFunction = "gameGenericEventGetActiveEvents";

    static GenericEventCatalogCache Catalog => GenericEventCatalogCache.Instance;

    public Task<GenericEventResponse> GetActiveEventsAsync(CancellationToken ct, bool forceRefresh) =>
        Catalog.GetAsync(() => Call(ListFunction, new()), forceRefresh, ct);

    public void InvalidateActiveEventsCache() => Catalog.Invalidate();

    public Task<GenericEventResponse> ClaimRewardAsync(GenericEventRequest request, CancellationToken ct) =>
        Change("gameGenericEventClaimReward", request, ct);

    public Task<GenericEventResponse> BeginRunAsync(GenericEventRequest request, CancellationToken ct) =>
        Change("gameGenericEventBeginRun", request, ct);

    public Task<GenericEventResponse> SettleRunAsync(GenericEventRequest request, CancellationToken ct) =>
        Change("gameGenericEventSettleRun", request, ct);

    async Task<GenericEventResponse> Change(string function, GenericEventRequest request, CancellationToken ct)
    {
        ct.ThrowIfCancellationRequested();
        GenericEventResponse answer = await Call(function, request);
        Catalog.ApplyStatus(answer);
        // Checked last, because what the server has given counts even if the caller has stopped waiting.
        ct.ThrowIfCancellationRequested();
        return answer;
    }

    async Task<GenericEventResponse> Call(string function, GenericEventRequest request)
    {
        // Taken before the request goes out, so the balances are applied with the moment of
        // asking, not that of the answer.
        ReadTicket asked = RewardSettlement.CaptureReadTicket();
        request.appVersion = Application.Version;
        // The caller's token stays out, so that a change made at the server can still reach the
        // inventory.
        GenericEventResponse answer = await Post<GenericEventResponse>(function, request, CancellationToken.None);
        if (!answer.ok)
            throw new BackendCallException(function, 200, "The answer about events can't be used.");
        // Only the list can be empty: a missing single status becomes a null entry, which the
        // check below refuses.
        List<GenericEventStatus?> told = function == ListFunction ? [.. answer.events] : [answer.status];
        // All are checked before any is applied. For item 7 the key must be common_item_7, and one
        // mismatch discards the whole answer.
        foreach (GenericEventStatus? status in told)
            if (!IsInInventory(status))
                throw new BackendCallException(
                    function,
                    200,
                    $"The answer doesn't name one item of the inventory. (event: {status?.eventId})"
                );
        // When several events pay with the same item, the first status gives its balance.
        if (told.Count > 0)
            PersistentItemManager.Instance.ApplyInventoryResponse(
                new()
                {
                    entries =
                    [
                        .. told.OfType<GenericEventStatus>()
                            .DistinctBy(status => status.inventoryItemKey)
                            .Select(Entry),
                    ],
                },
                asked
            );
        return answer;
    }

    /// <summary>
    /// The cast can't overflow, because IsInInventory has limited the balance to int.MaxValue.
    /// </summary>
    static InventoryEntry Entry(GenericEventStatus status) =>
        new() { itemId = status.inventoryItemKey, count = (int)status.balance };

    /// <summary>
    /// An event pays with an item of the inventory. All fields must name the same item, or the balance would overwrite
    /// another one's.
    /// </summary>
    static bool IsInInventory(GenericEventStatus? status) =>
        status is { currencyStorage: "inventory", currencyAccountId: "", balance: >= 0 and <= int.MaxValue }
        && int.TryParse(status.currencyItemId, NumberStyles.Integer, CultureInfo.InvariantCulture, out int item)
        && item >= 1
        && status.inventoryItemKey == $"common_item_{item}"
        && status.currencyRewardKey == $"common_reward_v2|inventory|{item}|common_item_{item}||";
}
