using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// An exchange counts from the tap on: what it costs can't be spent again, and what it brings is shown as owned,
/// until the server has answered and the shop has taken the answer over.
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

    /// <summary>Raised when something was exchanged, paid or refused.</summary>
    public static event Action? OnChanged
    {
        add => Exchanges.Changed += value;
        remove => Exchanges.Changed -= value;
    }

    static PendingExchanges Exchanges => Game.Own<PendingExchanges>();

    /// <summary>
    /// Puts an exchange into the queue, and shows it as done at once. True when it is on the disk; sending the queue is
    /// up to the caller.
    /// </summary>
    /// <param name="idempotencyKey">The key of this very exchange. Under the same key it is done only once.</param>
    public static Task<bool> EnqueueExchange(string uid, string idempotencyKey, ShopExecuteExchangePayload payload) =>
        string.IsNullOrWhiteSpace(idempotencyKey)
        || payload is not { quantity: > 0 }
        || string.IsNullOrWhiteSpace(payload.exchangeId)
            ? Task.FromResult(false)
            : Exchanges.Take(uid, idempotencyKey, payload);

    // What the player sees as spent and as owned.

    /// <summary>How many of a thing are set aside for exchanges. A page's own money isn't counted.</summary>
    public static int GetPendingCostReservation(ItemIDType costType) =>
        costType < (ItemIDType)1
            ? 0
            : Exchanges.CostOf(exchange =>
                exchange.costItemIdType == (int)costType && exchange.currencyAccountId.Length == 0
            );

    /// <param name="exchangeIds">The exchanges of the page.</param>
    /// <param name="expectedCostItemId">0 for any.</param>
    public static int GetPendingCostReservationForPage(
        string pageId,
        string currencyAccountId,
        IReadOnlyCollection<string> exchangeIds,
        int expectedCostItemId
    ) =>
        Exchanges.CostOf(exchange =>
            (expectedCostItemId < 1 || exchange.costItemIdType == expectedCostItemId)
            && IsOnPage(exchange, pageId, currencyAccountId, exchangeIds)
        );

    public static int GetPendingQuantityForExchange(string? exchangeId) =>
        string.IsNullOrWhiteSpace(exchangeId) ? 0 : Exchanges.QuantityOf(exchangeId);

    public static bool HasPendingExchange(string? exchangeId) => GetPendingQuantityForExchange(exchangeId) > 0;

    /// <summary>
    /// How often each offer waits for an answer, whenever it was taken: all of them count towards the limits of the
    /// day.
    /// </summary>
    public static IReadOnlyDictionary<string, int> CountWaiting() => PendingExchanges.CountWaiting();

    /// <summary>How many of a thing are still to come from exchanges.</summary>
    public static int GetPendingRewardGrant(ItemIDType rewardType) =>
        rewardType < (ItemIDType)1 ? 0 : Exchanges.RewardOf((int)rewardType);

    // The answer, and how the shop takes it over.

    /// <param name="expectedAccountGeneration">The account that asked, like its uid.</param>
    public static ReconcileOutcome ResolveFromServer(
        QueueItem item,
        ShopExecuteExchangeResponseFb resp,
        int expectedAccountGeneration,
        string expectedAccountUid
    )
    {
        if (item.Payload<ShopExecuteExchangePayload>() is not { } payload)
            return ReconcileOutcome.Rejected;
        if (!ExchangeOrders.IsOfWhoPlays(expectedAccountGeneration, expectedAccountUid, item))
            return ReconcileOutcome.Retry;
        ShopManager shop = ShopManager.Instance;
        shop.Exchange.Take(resp, payload.exchangeId);
        // A repeated exchange was done before, whatever the answer says now.
        if (resp.ok || resp.idempotent)
        {
            Exchanges.Accept(item, payload);
            Exchanges.Tell();
            shop.Orders.TakeOver(payload, resp, item).Watch("taking over an exchange");
            return resp.idempotent ? ReconcileOutcome.AlreadyDone : ReconcileOutcome.Committed;
        }
        Exchanges.End(item);
        ExchangeOrders.TellRefusal(resp.error, (ItemIDType)payload.costItemIdType);
        shop.Orders.TakeBack(payload, resp).Watch("taking an exchange back");
        Exchanges.Tell();
        return ReconcileOutcome.Rejected;
    }

    /// <summary>Drops an exchange that will never be done.</summary>
    public static void OnExchangeDeadLettered(QueueItem item)
    {
        Exchanges.End(item);
        // The server may answer at the title, which has no messages.
        PopupCanvasManager.InstanceOrNone?.ShowSystemMessage("UI_PurchaseFailed_Info", SystemMessages.ShortSeconds);
        if (item.Payload<ShopExecuteExchangePayload>() is { } exchange)
            ShopManager.Instance.Orders.TakeBack(exchange, told: null).Watch("taking an exchange back");
        Exchanges.Tell();
    }

    /// <summary>
    /// Called just before a balance is taken over from which the price is already subtracted. From then on the price is
    /// no longer set aside.
    /// </summary>
    /// <returns>True once for each exchange that the server has accepted.</returns>
    public static bool BeginAcknowledgedCostSettlement(QueueItem item) => Exchanges.CountCost(item);

    public static void MarkAcknowledgedCostApplied(QueueItem item)
    {
        if (BeginAcknowledgedCostSettlement(item))
            Exchanges.Tell();
    }

    /// <summary>The reward is counted among the player's things now.</summary>
    public static void CompleteExchangePending(QueueItem item)
    {
        Exchanges.Complete(item);
        Exchanges.Tell();
    }

    /// <summary>The things that this exchange shows as spent and as owned.</summary>
    internal static IEnumerable<ItemIDType> ShownOf(QueueItem item) => Exchanges.ShownOf(item);

    /// <summary>Forgets everything, since another account plays from now on.</summary>
    public static void ClearAccountScopedCache() => Exchanges.ForgetAccount();

    /// <summary>
    /// Whether an exchange belongs to a page: by the page's own currency if it has one, otherwise by its name. An
    /// exchange that names no page is found by its id.
    /// </summary>
    static bool IsOnPage(
        ShopExecuteExchangePayload exchange,
        string pageId,
        string currencyAccountId,
        IReadOnlyCollection<string> exchangeIds
    )
    {
        if (currencyAccountId.Length > 0 || exchange.currencyAccountId.Length > 0)
            return exchange.currencyAccountId == currencyAccountId;
        return exchange.pageId.Length == 0 ? exchangeIds.Contains(exchange.exchangeId) : exchange.pageId == pageId;
    }
}
