using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// The names by which others who build on this game exchange and count. Code of the game asks
/// <see cref="PendingExchanges"/> and <see cref="ExchangeOrders"/>.
/// </summary>
public static class ExchangePendingOverlay
{
    public enum ReconcileOutcome
    {
        Committed = 0,
        AlreadyDone = 1,
        Rejected = 2,
        Retry = 3,
    }

    /// <inheritdoc cref="PendingExchanges.Changed"/>
    public static event Action? OnChanged
    {
        add => Exchanges.Changed += value;
        remove => Exchanges.Changed -= value;
    }

    static PendingExchanges Exchanges => Game.Own<PendingExchanges>();

    /// <summary>True when it is on the disk; sending the queue is up to the caller.</summary>
    /// <param name="idempotencyKey">The key of this very exchange. Under the same key it is done only once.</param>
    public static Task<bool> EnqueueExchange(string uid, string idempotencyKey, ShopExecuteExchangePayload payload) =>
        Exchanges.Take(uid, idempotencyKey, payload, promised: []);

    /// <inheritdoc cref="PendingExchanges.CostOf(ItemIDType)"/>
    public static int GetPendingCostReservation(ItemIDType costType) =>
        costType < (ItemIDType)1 ? 0 : Exchanges.CostOf(costType);

    /// <param name="exchangeIds">The exchanges of the page.</param>
    /// <param name="expectedCostItemId">0 for any.</param>
    public static int GetPendingCostReservationForPage(
        string pageId,
        string currencyAccountId,
        IReadOnlyCollection<string> exchangeIds,
        int expectedCostItemId
    ) => Exchanges.CostOn(pageId, currencyAccountId, exchangeIds, (ItemIDType)expectedCostItemId);

    public static int GetPendingQuantityForExchange(string? exchangeId) => Exchanges.QuantityOf(exchangeId);

    public static bool HasPendingExchange(string? exchangeId) => GetPendingQuantityForExchange(exchangeId) > 0;

    /// <inheritdoc cref="PendingExchanges.RewardOf"/>
    public static int GetPendingRewardGrant(ItemIDType rewardType) =>
        rewardType < (ItemIDType)1 ? 0 : Exchanges.RewardOf(rewardType);

    /// <inheritdoc cref="ExchangeMessage.Settle"/>
    public static ReconcileOutcome ResolveFromServer(
        QueueItem item,
        ShopExecuteExchangeResponseFb resp,
        int expectedAccountGeneration,
        string expectedAccountUid
    ) => ExchangeMessage.Settle(item, resp, expectedAccountGeneration, expectedAccountUid);

    /// <inheritdoc cref="ExchangeMessage.Drop"/>
    public static void OnExchangeDeadLettered(QueueItem item) => ExchangeMessage.Drop(item);

    /// <inheritdoc cref="PendingExchanges.TryCountCost"/>
    public static bool BeginAcknowledgedCostSettlement(QueueItem item) => Exchanges.TryCountCost(item);

    public static void MarkAcknowledgedCostApplied(QueueItem item) => Exchanges.CountCost(item);

    public static void CompleteExchangePending(QueueItem item) => Exchanges.Complete(item);

    public static void ClearAccountScopedCache() => Exchanges.ForgetAccount();
}
