namespace OutGame.Backend;

/// <summary>
/// An exchange, from the tap until the player's counts include it. <see cref="ExchangeOrders"/> makes it,
/// <see cref="PendingExchanges"/> shows it as done meanwhile, <see cref="ExchangeMessage"/> tells the server, and
/// <see cref="ExchangeSettlement"/> reads the new counts.
/// </summary>
sealed class ExchangeUnderWay(QueueItem item, ShopExecuteExchangePayload wish)
{
    public QueueItem Item => item;
    public ShopExecuteExchangePayload Wish => wish;

    /// <summary>
    /// The rewards that the player was shown. Null for an exchange that was made before the game was started: its price
    /// is still set aside, but its reward is no longer shown as owned.
    /// </summary>
    public IReadOnlyList<RewardPopup.RewardItemData>? Promised { get; init; }
    public ExchangeState State { get; set; }

    public ItemIDType Cost => CostOf(wish);
    public ItemIDType Reward => (ItemIDType)wish.rewardItemIdType;

    /// <summary>0 when the page has a currency of its own: no count of the account has changed.</summary>
    public static ItemIDType CostOf(ShopExecuteExchangePayload wish) =>
        wish.currencyAccountId.Length == 0 ? (ItemIDType)wish.costItemIdType : 0;
}

/// <summary>How far an exchange has come. One that the server refuses is dropped, whatever it was.</summary>
enum ExchangeState
{
    /// <summary>In the queue. Its price is set aside, and its reward shown as owned.</summary>
    Waiting,

    /// <summary>The server has made it. The same is shown until the new counts are read.</summary>
    Accepted,

    /// <summary>The price is out of the player's count, so it is no longer set aside.</summary>
    Paid,

    /// <summary>The reward is in his count, too, and nothing more has to be shown.</summary>
    Settled,
}
