using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// This account's exchanges that wait in the queue for the server, or that it has accepted but whose goods aren't
/// counted yet. Meanwhile the player sees them as done: what they cost is set aside, and what they bring is shown as
/// owned.
/// </summary>
public sealed class PendingExchanges : IForgetsAccount
{
    /// <summary>
    /// An exchange that the server hasn't heard of for so long is still sent, but holds back none of the player's
    /// things any more: he would miss them for as long as the line is dead.
    /// </summary>
    const long LongestShownMilliseconds = 10 * 60 * 1000;

    /// <summary>
    /// Those that were made since the game was started, and all that the server has accepted. Older ones only lie in
    /// the queue.
    /// </summary>
    readonly Dictionary<QueueItem, ExchangeUnderWay> _known = [];

    /// <summary>Raised when something was exchanged, paid or refused.</summary>
    public event Action? Changed;

    static IEnumerable<QueueItem> Queued => DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Where(IsShown);

    /// <summary>
    /// How often each offer waits for an answer. What was taken on an earlier day doesn't count towards the limits of
    /// this one.
    /// </summary>
    public static IReadOnlyDictionary<string, int> CountWaiting()
    {
        Dictionary<string, int> waiting = [];
        foreach (QueueItem item in DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid))
            if (
                item.type == QueueItemType.ShopExecuteExchange
                && item.Payload<ShopExecuteExchangePayload>() is { } exchange
                && (item.IsOfToday() || ExchangeCatalogue.IsForRound(exchange.exchangeId))
            )
                waiting[exchange.exchangeId] =
                    waiting.GetValueOrDefault(exchange.exchangeId) + Math.Max(0, exchange.quantity);
        return waiting;
    }

    /// <summary>
    /// Puts an exchange into the queue, and shows it as done at once. True when it is on the disk, and can't be
    /// forgotten.
    /// </summary>
    /// <param name="promised">The rewards that the player is shown, to be withdrawn if the server refuses.</param>
    public async Task<bool> Take(
        string uid,
        string key,
        ShopExecuteExchangePayload exchange,
        IReadOnlyList<RewardPopup.RewardItemData> promised
    )
    {
        if (
            uid.Length == 0
            || string.IsNullOrWhiteSpace(key)
            || string.IsNullOrWhiteSpace(exchange.exchangeId)
            || exchange.quantity < 1
            || DurableOutboundQueue.HasPending(uid, QueueItemType.ShopExecuteExchange, key)
        )
            return false;
        var item = QueueItem.Of(uid, QueueItemType.ShopExecuteExchange, key, exchange);
        Task<bool> isKept = DurableOutboundQueue.TryEnqueuePersisted(item);
        // The exchange is shown at once, however slow the disk is.
        _known.Add(item, new(item, exchange) { Promised = promised });
        Tell();
        if (await isKept)
            return true;
        _known.Remove(item);
        Tell();
        return false;
    }

    /// <summary>How many of a thing are set aside for exchanges. A page's own money isn't counted.</summary>
    public int CostOf(ItemIDType thing) =>
        CostOf(exchange => exchange.costItemIdType == (int)thing && exchange.currencyAccountId.Length == 0);

    /// <summary>How much is set aside on a page.</summary>
    /// <param name="account">The page's own currency; empty without one.</param>
    /// <param name="offers">All offers of the page.</param>
    /// <param name="coin">0 for any.</param>
    public int CostOn(string page, string account, IReadOnlyCollection<string> offers, ItemIDType coin) =>
        CostOf(exchange =>
            (coin < (ItemIDType)1 || exchange.costItemIdType == (int)coin) && IsOnPage(exchange, page, account, offers)
        );

    /// <summary>How many of a thing are still to come from exchanges.</summary>
    public int RewardOf(ItemIDType thing) =>
        Sum(
            Read(Queued.Where(_known.ContainsKey))
                .Concat(Promised(ExchangeState.Accepted, ExchangeState.Paid))
                .Where(exchange => exchange.rewardItemIdType == (int)thing),
            static exchange => exchange.totalReward
        );

    public int QuantityOf(string? exchangeId) =>
        Sum(
            Read(Queued.Where(_known.ContainsKey)).Where(exchange => exchange.exchangeId == exchangeId),
            static exchange => exchange.quantity
        );

    /// <summary>The things that this exchange shows as spent and as owned.</summary>
    public IEnumerable<ItemIDType> ShownOf(QueueItem item) =>
        _known.GetValueOrDefault(item) is { State: ExchangeState.Waiting, Wish: { } exchange } && IsShown(item)
            ? [(ItemIDType)exchange.costItemIdType, (ItemIDType)exchange.rewardItemIdType]
            : [];

    /// <summary>Takes an accepted exchange out of the queue. It still counts until the new counts are read.</summary>
    public void Accept(QueueItem item, ShopExecuteExchangePayload exchange)
    {
        Find(item, exchange).State = ExchangeState.Accepted;
        RemoveFromQueue(item);
    }

    /// <summary>Drops a refused exchange, and closes the list of its rewards.</summary>
    public void Refuse(QueueItem item)
    {
        if (_known.GetValueOrDefault(item)?.Promised is { } promised)
            PopupCanvasManager.InstanceOrNone?.rewards.Withdraw(promised);
        _known.Remove(item);
        RemoveFromQueue(item);
    }

    /// <summary>Where an exchange stands that the server has answered.</summary>
    internal ExchangeUnderWay Find(QueueItem item, ShopExecuteExchangePayload exchange) =>
        _known.GetValueOrDefault(item) ?? (_known[item] = new(item, exchange) { State = ExchangeState.Accepted });

    /// <summary>
    /// Called just before a balance is taken over from which the price is already subtracted. From then on the price is
    /// no longer set aside.
    /// </summary>
    /// <returns>True once for each exchange that the server has accepted.</returns>
    public bool TryCountCost(QueueItem item)
    {
        if (_known.GetValueOrDefault(item) is not { State: ExchangeState.Accepted } accepted)
            return false;
        accepted.State = ExchangeState.Paid;
        return true;
    }

    /// <summary>The player's purse has the price in it now.</summary>
    public void CountCost(QueueItem item)
    {
        if (TryCountCost(item))
            Tell();
    }

    /// <summary>The reward is counted among the player's things now.</summary>
    public void Complete(QueueItem item)
    {
        if (_known.GetValueOrDefault(item) is { } accepted)
            Move(accepted, ExchangeState.Settled);
    }

    /// <summary>Notes that the new counts have been read, of the price at least.</summary>
    internal void Move(ExchangeUnderWay accepted, ExchangeState state)
    {
        if (accepted.State == state)
            return;
        accepted.State = state;
        if (state == ExchangeState.Settled)
            _known.Remove(accepted.Item);
        Tell();
    }

    public void ForgetAccount() => _known.Clear();

    public void Tell() => Changed.Tell("exchange");

    static void RemoveFromQueue(QueueItem item) =>
        DurableOutboundQueue.RemoveByIdempotencyKey(item.uid, item.type, item.idempotencyKey);

    /// <summary>Those of which the player was shown the rewards.</summary>
    IEnumerable<ShopExecuteExchangePayload> Promised(params IReadOnlyList<ExchangeState> states) =>
        _known
            .Values.Where(exchange => exchange.Promised is not null && states.Contains(exchange.State))
            .Select(static exchange => exchange.Wish);

    int CostOf(Predicate<ShopExecuteExchangePayload> isMeant) =>
        Sum(
            Read(Queued).Concat(Promised(ExchangeState.Accepted)).Where(exchange => isMeant(exchange)),
            static exchange => exchange.totalCost
        );

    /// <summary>
    /// Whether an exchange belongs to a page: by the page's own currency if it has one, otherwise by its name. An
    /// exchange that names no page is found by its id.
    /// </summary>
    static bool IsOnPage(
        ShopExecuteExchangePayload exchange,
        string page,
        string account,
        IReadOnlyCollection<string> offers
    )
    {
        if (account.Length > 0 || exchange.currencyAccountId.Length > 0)
            return exchange.currencyAccountId == account;
        return exchange.pageId.Length == 0 ? offers.Contains(exchange.exchangeId) : exchange.pageId == page;
    }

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
}
