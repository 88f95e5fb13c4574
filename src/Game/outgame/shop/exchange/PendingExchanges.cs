using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// This account's exchanges that wait in the queue for the server, or that it has accepted but whose goods aren't
/// counted yet.
/// </summary>
public sealed class PendingExchanges : IForgetsAccount
{
    const long LongestShownMilliseconds = 10 * 60 * 1000;

    /// <summary>
    /// Exchanges that were made since the game was started. The price of an older one is still set aside, but its
    /// reward is no longer shown as owned.
    /// </summary>
    readonly HashSet<QueueItem> _ofNow = [];

    readonly Dictionary<QueueItem, Accepted> _accepted = [];

    public event Action? Changed;

    static IEnumerable<QueueItem> Queued => DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Where(IsShown);

    public static IReadOnlyDictionary<string, int> CountWaiting()
    {
        Dictionary<string, int> waiting = [];
        foreach (QueueItem item in DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid))
            if (
                item.type == QueueItemType.ShopExecuteExchange
                && item.Payload<ShopExecuteExchangePayload>() is { } exchange
            )
                waiting[exchange.exchangeId] =
                    waiting.GetValueOrDefault(exchange.exchangeId) + Math.Max(0, exchange.quantity);
        return waiting;
    }

    public async Task<bool> Take(string uid, string key, ShopExecuteExchangePayload payload)
    {
        if (uid.Length == 0 || DurableOutboundQueue.HasPending(uid, QueueItemType.ShopExecuteExchange, key))
            return false;
        var item = QueueItem.Of(uid, QueueItemType.ShopExecuteExchange, key, payload);
        Task<bool> isKept = DurableOutboundQueue.TryEnqueuePersisted(item);
        // The exchange is shown at once, however slow the disk is.
        _ofNow.Add(item);
        Tell();
        if (await isKept)
            return true;
        _ofNow.Remove(item);
        Tell();
        return false;
    }

    public int CostOf(Predicate<ShopExecuteExchangePayload> isMeant) =>
        Sum(
            Read(Queued)
                .Concat(
                    _accepted
                        .Values.Where(static accepted => !accepted.IsCostCounted)
                        .Select(static accepted => accepted.Payload)
                )
                .Where(exchange => isMeant(exchange)),
            static exchange => exchange.totalCost
        );

    public int RewardOf(int item) =>
        Sum(
            Read(Queued.Where(_ofNow.Contains))
                .Concat(_accepted.Values.Select(static accepted => accepted.Payload))
                .Where(exchange => exchange.rewardItemIdType == item),
            static exchange => exchange.totalReward
        );

    public int QuantityOf(string exchangeId) =>
        Sum(Read(Queued.Where(_ofNow.Contains)).Where(exchange => exchange.exchangeId == exchangeId), static exchange =>
            exchange.quantity
        );

    public IEnumerable<ItemIDType> ShownOf(QueueItem item) =>
        _ofNow.Contains(item) && IsShown(item) && item.Payload<ShopExecuteExchangePayload>() is { } exchange
            ? [(ItemIDType)exchange.costItemIdType, (ItemIDType)exchange.rewardItemIdType]
            : [];

    /// <summary>Takes an accepted exchange out of the queue. It still counts until the new counts are read.</summary>
    public void Accept(QueueItem item, ShopExecuteExchangePayload payload)
    {
        if (_ofNow.Contains(item))
            _accepted[item] = new(payload);
        End(item);
    }

    public void End(QueueItem item)
    {
        DurableOutboundQueue.RemoveByIdempotencyKey(item.uid, item.type, item.idempotencyKey);
        _ofNow.Remove(item);
    }

    /// <summary>False for an exchange whose cost was counted before, or that isn't accepted.</summary>
    public bool CountCost(QueueItem item)
    {
        if (_accepted.GetValueOrDefault(item) is not { IsCostCounted: false } accepted)
            return false;
        accepted.IsCostCounted = true;
        return true;
    }

    public void Complete(QueueItem item) => _accepted.Remove(item);

    public void ForgetAccount()
    {
        _ofNow.Clear();
        _accepted.Clear();
    }

    public void Tell() => Changed.Tell("exchange");

    static bool IsShown(QueueItem item) =>
        item.type == QueueItemType.ShopExecuteExchange
        && (
            item.createdAtUnixMs < 1
            || DurableOutboundQueue.NowUnixMs() - item.createdAtUnixMs <= LongestShownMilliseconds
        );

    static IEnumerable<ShopExecuteExchangePayload> Read(IEnumerable<QueueItem> items) =>
        items.Select(static item => item.Payload<ShopExecuteExchangePayload>()).OfType<ShopExecuteExchangePayload>();

    static int Sum(IEnumerable<ShopExecuteExchangePayload> exchanges, Func<ShopExecuteExchangePayload, int> amount) =>
        (int)Math.Min(exchanges.Sum(exchange => (long)Math.Max(0, amount(exchange))), int.MaxValue);

    sealed class Accepted(ShopExecuteExchangePayload payload)
    {
        public ShopExecuteExchangePayload Payload => payload;

        /// <summary>The balance that the player sees has the cost in it.</summary>
        public bool IsCostCounted { get; set; }
    }
}
