using Engine;

namespace OutGame.Backend;

/// <summary>All offers of the exchange shop, as the server last told them, with what is left of each today.</summary>
public sealed class ExchangeCatalogue : IShopPart
{
    /// <summary>The day to which the numbers of the daily offers belong.</summary>
    string _day = "";

    /// <summary>
    /// Each refresh replaces the objects of all pages and offers. To keep an offer, remember its id and look it up with
    /// <see cref="Find"/>.
    /// </summary>
    public IReadOnlyList<ExchangeShopPageData> Pages { get; private set; } = [];
    public bool IsFetched { get; private set; }

    /// <summary>When the next page opens or ends, or the day of these pages does, in milliseconds since 1970.</summary>
    public long NextChangeMs { get; private set; }

    /// <summary>Raised for other pages, another balance, or fewer left of something.</summary>
    public event Action? Changed;

    static IShopBackendClient Server => BackendClients.Shop;

    /// <param name="force">False takes an earlier answer of the day.</param>
    /// <returns>False without an answer; what was known stays.</returns>
    public async Task<bool> Refresh(bool force)
    {
        ServerAnswer<ShopExchangeShopConfigResponse> answer = await BackendClient.Ask(Read(force));
        return answer.Granted is { pages: not null };
    }

    /// <summary>
    /// Reads the pages for a screen that shows failures itself: it gets the server's answer, or the exception.
    /// </summary>
    public async Task<ShopExchangeShopConfigResponse> Read(bool force)
    {
        ShopExchangeShopConfigResponse told = await Server.GetExchangeShopConfigAsync(force, CancellationToken.None);
        if (told is { ok: true, pages: { } pages })
            Take(pages);
        else
            Log.Warning("[exchange] the server has told no pages");
        Changed.Tell("exchange");
        return told;
    }

    /// <summary>Finds an offer by its id. Null when it isn't there any more.</summary>
    public (ExchangeShopPageData Page, ExchangeShopItemData Cost, ExchangeShopItemData Reward)? Find(string exchangeId)
    {
        if (string.IsNullOrWhiteSpace(exchangeId))
            return null;
        foreach (ExchangeShopPageData page in Pages)
        foreach ((ExchangeShopItemData cost, ExchangeShopItemData reward) in page.Offers)
            if (cost.ExchangeId == exchangeId)
                return (page, cost, reward);
        return null;
    }

    /// <summary>Whether the limit of an offer is for the whole event, so that nothing comes back tomorrow.</summary>
    public static bool IsForRound(string exchangeId) =>
        Game.Of<Content>()
            .All<ExchangePage>()
            .Any(page => page.offers.Exists(one => one.id == exchangeId && one.aRound > 0));

    /// <summary>Takes the answer to an exchange, which says what is left.</summary>
    public void Take(ShopExecuteExchangeResponseFb told, string exchangeId)
    {
        // Also pages that are on their way lack this exchange. They are asked for again.
        Server.InvalidateExchangeShopConfigCache();
        // A refusal may tell no counts at all.
        if (
            Find(exchangeId) is var (_, cost, _)
            && told is not { maxPurchasePerUser: < 1, remainingPurchaseCount: < 0 }
        )
            cost.Tell(
                told.maxPurchasePerUser > 0 ? told.maxPurchasePerUser : cost.MaxPurchasePerUser,
                told.purchasedCount,
                told.remainingPurchaseCount
            );
    }

    /// <summary>Takes the new balance of a page's own currency, from which the price is already subtracted.</summary>
    /// <param name="account">The account from which the exchange was paid.</param>
    /// <returns>False when the answer doesn't tell the balance; then nothing has changed.</returns>
    public bool TakeBalance(ShopExecuteExchangeResponseFb told, string exchangeId, string account)
    {
        if (
            !told.hasCurrencyBalance
            || told.currencyBalance < 0
            || told.currencyAccountId != account
            || Find(exchangeId) is not var (page, _, _)
            || page.CurrencyAccountId != account
        )
            return false;
        page.TakeBalance(told.currencyBalance);
        return true;
    }

    /// <summary>
    /// Counts again what is left of each offer. Exchanges that still wait for the server count as made.
    /// </summary>
    public void Recount()
    {
        TurnDay();
        Expect(PendingExchanges.CountWaiting());
        Changed.Tell("exchange");
    }

    public void Forget()
    {
        Pages = [];
        IsFetched = false;
        Changed.Tell("exchange");
    }

    /// <summary>Fills the daily offers up again at midnight, also before the server can say so.</summary>
    void TurnDay()
    {
        string today = DailyResetPolicy.DayKey();
        if (_day == today)
            return;
        _day = today;
        foreach (ExchangeShopPageData page in Pages)
        foreach (ExchangeShopItemData cost in page.CostItems)
            if (!IsForRound(cost.ExchangeId))
                cost.FillUp();
    }

    void Take(List<ShopExchangeShopPageFb> told)
    {
        TurnDay();
        IReadOnlyDictionary<string, int> waiting = PendingExchanges.CountWaiting();
        Pages =
        [
            .. told.Where(static page => !string.IsNullOrWhiteSpace(page.pageId))
                .Select(page => PageOf(page, waiting))
                .OrderBy(static page => page.DisplayOrder)
                .ThenBy(static page => page.PageId, StringComparer.OrdinalIgnoreCase),
        ];
        IsFetched = true;
        Expect(waiting);
        long now = DailyResetPolicy.NowUtcMs;
        NextChangeMs = Pages
            .Where(static page => page.Enabled)
            .SelectMany(static page => (long[])[page.EffectiveFromUtcMs, page.EffectiveUntilUtcMs])
            .Where(time => time > now)
            .Append(DailyResetPolicy.NextResetAt(now, 0))
            .Min();
    }

    /// <summary>
    /// Makes a page of what the server has told. Where an exchange still waits for its answer, the numbers that the
    /// player has seen stay.
    /// </summary>
    ExchangeShopPageData PageOf(ShopExchangeShopPageFb told, IReadOnlyDictionary<string, int> waiting)
    {
        var page = new ExchangeShopPageData
        {
            PageId = told.pageId,
            ShopType = told.shopType,
            Enabled = told.enabled,
            DisplayOrder = told.displayOrder,
            EffectiveFromUtcMs = told.effectiveFromMs,
            EffectiveUntilUtcMs = told.effectiveUntilMs,
            CurrencyAccountId = told.currencyAccountId,
            CostItems = ItemsOf(told.costItems),
            RewardItems = ItemsOf(told.rewardItems),
        };
        ExchangeShopPageData? known = Pages.FirstOrDefault(old =>
            old.PageId == page.PageId && old.CurrencyAccountId == page.CurrencyAccountId
        );
        bool isWaiting = page.CostItems.Any(cost => waiting.ContainsKey(cost.ExchangeId));
        // Nobody knows whether the told balance includes an exchange that still waits. Its own answer will tell.
        if (isWaiting && known is { HasServerCurrencyBalance: true })
            page.TakeBalance(known.CurrencyBalance);
        else if (told.hasCurrencyBalance)
            page.TakeBalance(told.currencyBalance);
        foreach (ExchangeShopItemData cost in page.CostItems)
            if (waiting.ContainsKey(cost.ExchangeId) && Find(cost.ExchangeId) is var (_, old, _))
                cost.KeepFrom(old);
        return page;
    }

    static List<ExchangeShopItemData> ItemsOf(List<ShopExchangeShopItemFb>? told) =>
        [
            .. (told ?? [])
                .Where(static one => !string.IsNullOrWhiteSpace(one.itemKey) && one.amount > 0)
                .Select(static one =>
                    new ExchangeShopItemData
                    {
                        ItemKey = one.itemKey,
                        Amount = one.amount,
                        ExchangeId = one.exchangeId,
                    }.Tell(one.maxPurchasePerUser, one.purchasedCount, one.remainingPurchaseCount)
                ),
        ];

    void Expect(IReadOnlyDictionary<string, int> waiting)
    {
        foreach (ExchangeShopPageData page in Pages)
        foreach (ExchangeShopItemData cost in page.CostItems)
            cost.Expect(waiting.GetValueOrDefault(cost.ExchangeId));
    }
}
