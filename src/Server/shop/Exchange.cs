namespace Server;

/// <summary>
/// The exchange shop, where one item is traded for another. Each offer is limited per day, or for as long as its page
/// is open.
/// </summary>
sealed class Exchange
{
    const string Unknown = "ERR_EXCHANGE_UNKNOWN",
        TooOften = "ERR_PURCHASE_LIMIT",
        TooExpensive = "ERR_INSUFFICIENT_CURRENCY",
        Closed = "ERR_EXCHANGE_CLOSED",
        Reason = "exchange";

    /// <summary>The day to which the next counts belong.</summary>
    public string day = "";

    /// <summary>How often each daily offer was taken today.</summary>
    public Dictionary<string, int> made = [];

    /// <summary>The same for offers that are limited for as long as their page is open.</summary>
    public Dictionary<string, RoundCount> madeInRound = [];

    [Function("gameShopGetExchangeShopConfig")]
    static ShopExchangeShopConfigResponse GetPages(Account account, ShopExchangeShopConfigRequest asked) =>
        new()
        {
            ok = true,
            pages =
            [
                .. from page in account.Content.All<ExchangePage>()
                let days = page.round?.At(account.NowMs) ?? default
                select new ShopExchangeShopPageFb
                {
                    pageId = page.Name,
                    shopType = page.shopType,
                    enabled = page.isReady,
                    displayOrder = page.displayOrder,
                    effectiveFromMs = days.From,
                    effectiveUntilMs = days.Until,
                    costItems =
                    [
                        .. page.offers.Select(offer =>
                            Describe(account, page, offer, Rewards.NameOf(page.paidWith), offer.price)
                        ),
                    ],
                    rewardItems =
                    [
                        .. page.offers.Select(offer =>
                            Describe(account, page, offer, Rewards.NameOf(offer.gift.item), offer.gift.count)
                        ),
                    ],
                },
            ],
        };

    [Function("gameShopExecuteExchange", Again = nameof(TellAgain))]
    static ShopExecuteExchangeResponseFb Make(Account account, ShopExecuteExchangeRequestFb asked)
    {
        if (Find(account, asked.exchangeId) is not var (page, offer))
            return new() { exchangeId = asked.exchangeId, error = Unknown };
        long madeAt = account.MsOf(asked.secondsAgo);
        if (!IsOpen(page, madeAt))
            madeAt -= Account.OnItsWayMs;
        if (!IsOpen(page, madeAt))
            return Tell(account, page, offer, Closed);
        if (asked.quantity < 1 || asked.quantity > LeftOf(account, page, offer, madeAt))
            return Tell(account, page, offer, TooOften);
        if (!Rewards.TryTake(account, page.paidWith, asked.quantity * offer.price, Reason))
            return Tell(account, page, offer, TooExpensive);
        Rewards.Give(account, offer.gift, asked.quantity);
        int made = Made(account, page, offer, madeAt) + asked.quantity;
        if (offer.aRound > 0)
            Of(account, madeAt).madeInRound[offer.id] = new() { from = RoundOf(page, madeAt), count = made };
        else
            Of(account, madeAt).made[offer.id] = made;
        return Tell(account, page, offer);
    }

    /// <summary>
    /// Fills in the current state of the offer: there may have been other exchanges since, or a new day.
    /// </summary>
    static ShopExecuteExchangeResponseFb TellAgain(Account account, ShopExecuteExchangeResponseFb first) =>
        Find(account, first.exchangeId) is var (page, offer) ? Tell(account, page, offer) : first;

    static Exchange Of(Account account, long ms)
    {
        Exchange own = account.Get<Exchange>();
        string day = GameDays.KeyAt(ms);
        if (own.day != day)
        {
            own.made = account.Turn(nameof(Exchange), own.day, day, own.made);
            own.day = day;
        }
        return own;
    }

    static bool IsOpen(ExchangePage page, long ms) => page.isReady && !(page.round?.At(ms).From > ms);

    static int MostOf(ExchangeOffer offer) => offer.aRound > 0 ? offer.aRound : offer.aDay;

    /// <summary>
    /// How often the player has taken the offer on the day of this moment, or since its page opened. Begins a new count
    /// when the page has opened again.
    /// </summary>
    static int Made(Account account, ExchangePage page, ExchangeOffer offer, long ms)
    {
        if (offer.aRound == 0)
            return Of(account, ms).made.GetValueOrDefault(offer.id);
        if (!Of(account, ms).madeInRound.TryGetValue(offer.id, out RoundCount? known))
            return 0;
        long round = RoundOf(page, ms);
        if (known.from != round)
        {
            known.count = account.Get<PastDays>().Turn(offer.id, $"{known.from}", $"{round}", known.count);
            known.from = round;
        }
        return known.count;
    }

    static int LeftOf(Account account, ExchangePage page, ExchangeOffer offer, long ms) =>
        Math.Max(0, MostOf(offer) - Made(account, page, offer, ms));

    /// <summary>When a page opened whose offers are limited until it closes, in milliseconds since 1970.</summary>
    static long RoundOf(ExchangePage page, long ms) =>
        // The content is checked: such a page opens and closes.
        page.round!.At(ms).From;

    static (ExchangePage Page, ExchangeOffer Offer)? Find(Account account, string id)
    {
        foreach (ExchangePage page in account.Content.All<ExchangePage>())
            if (page.offers.Find(offer => offer.id == id) is { } offer)
                return (page, offer);
        return null;
    }

    static ShopExecuteExchangeResponseFb Tell(
        Account account,
        ExchangePage page,
        ExchangeOffer offer,
        string error = ""
    ) =>
        new()
        {
            ok = error.Length == 0,
            error = error,
            exchangeId = offer.id,
            purchasedCount = Made(account, page, offer, account.NowMs),
            maxPurchasePerUser = MostOf(offer),
            remainingPurchaseCount = LeftOf(account, page, offer, account.NowMs),
            eventCoin = Rewards.CountOf(account, ItemIDType.EventCoin),
        };

    static ShopExchangeShopItemFb Describe(
        Account account,
        ExchangePage page,
        ExchangeOffer offer,
        string item,
        int amount
    ) =>
        new()
        {
            itemKey = item,
            amount = amount,
            exchangeId = offer.id,
            maxPurchasePerUser = MostOf(offer),
            purchasedCount = Made(account, page, offer, account.NowMs),
            remainingPurchaseCount = LeftOf(account, page, offer, account.NowMs),
            canPurchase = LeftOf(account, page, offer, account.NowMs) > 0,
        };
}

sealed class RoundCount
{
    /// <summary>When the round began, in milliseconds since 1970.</summary>
    public long from;
    public int count;
}
