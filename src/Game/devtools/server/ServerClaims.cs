/*
 * Turns the server's mails, daily gifts and exchange offers, together with the device's count of
 * timed chocolate, into one list of claims with a state and an action. Read gathers all answers
 * first, then each Add method works out its own kind and hands it to Add, which appends to _found.
 * Mails and gifts get their state from keys in the outbound queue, exchanges and chocolate from
 * counts. Reads must not overlap on one instance, since each clears the shared _underWay at its
 * start.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>Asks the server for all that this account can take.</summary>
sealed class ServerClaims(CancellationToken ct)
{
    /// <summary>
    /// Keys of claims that the server hasn't confirmed yet. Those that it confirmed while it was being asked still
    /// count, since its answer may be older.
    /// </summary>
    readonly HashSet<string> _underWay = [];

    /// <summary>
    /// Each Read puts a new list here, so a list that was returned earlier doesn't change under its
    /// user.
    /// </summary>
    List<ServerClaim> _found = [];

    /// <exception cref="BackendCallException">The server can't be asked.</exception>
    public async Task<IReadOnlyList<ServerClaim>> Read()
    {
        _underWay.Clear();
        RememberUnderWay();
        MailListResponse mails = await BackendClients.Mail.ListMailboxAsync(ct);
        DailyOverviewResponse gifts = await BackendClients.Daily.GetOverviewAsync(ct);
        ShopExchangeShopConfigResponse shop = await BackendClients.Shop.GetExchangeShopConfigAsync(
            forceRefresh: true,
            ct
        );
        // The second look adds what was queued during the requests. If A was queued before and
        // confirmed meanwhile, and B was queued meanwhile, both now count as under way.
        RememberUnderWay();
        _found = [];
        foreach (MailboxBackendEntry mail in mails.entries)
            AddMail(mail);
        foreach (DailyStatusEntryFb season in gifts.seasons)
            AddGift(season);
        AddChocolate();
        foreach (ShopExchangeShopPageFb page in shop.pages ?? [])
        foreach ((ShopExchangeShopItemFb cost, ShopExchangeShopItemFb gain) in PlaygroundOffer.Of(page))
            AddExchange(page, cost, gain);
        return _found;
    }

    void RememberUnderWay() =>
        _underWay.UnionWith(
            DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Select(static item => item.idempotencyKey)
        );

    /// <summary>
    /// Leaves out mails without rewards. The first reward gives the item and the count, so its name
    /// stands without a number: 5 of X and 3 of Y become count 5 and "X, Y ×3".
    /// </summary>
    void AddMail(MailboxBackendEntry mail)
    {
        if (mail.rewards is not [var first, ..])
            return;
        string language = Game.Of<Texts>().Language;
        Add(
            ItemOf(first.id),
            first.count,
            title: mail.translations.Find(text => text.lang == language)?.subject ?? mail.subject,
            about: string.Join(
                ", ",
                mail.rewards.Skip(1)
                    .Select(static reward => $"{ExchangeGoods.NameOf(ItemOf(reward.id))} ×{reward.count}")
                    .Prepend(ExchangeGoods.NameOf(ItemOf(first.id)))
            ),
            StateOf(MailClaimMessage.KeyOf(mail.mailId), mail.status == "claimed"),
            take: () =>
                ClaimPendingOverlay.EnqueueMailSingleClaim(
                    AuthRuntimeContext.Uid,
                    mail.mailId,
                    [
                        .. mail.rewards.Select(static reward => new QuestRewardEntryFb
                        {
                            itemId = reward.id,
                            count = reward.count,
                        }),
                    ]
                )
        );
    }

    void AddGift(DailyStatusEntryFb season)
    {
        // After today's gift is taken, it is still the one that is shown.
        int day = season.canClaimToday ? season.currentDay : season.currentDay - 1;
        // Days count from 0, and the title adds 1. If currentDay is 0 and nothing can be claimed,
        // day is -1; ElementAtOrDefault then gives null and the season is left out, as it is for a
        // day past the end.
        if (season.seasonRewards.ElementAtOrDefault(day)?.rewards is not [var gift, ..])
            return;
        Add(
            ItemOf(gift.type),
            gift.amount,
            title: Game.Of<Texts>().Format("server.day_gift", day + 1),
            about: ExchangeGoods.NameOf(ItemOf(gift.type)),
            StateOf(DailyGiftMessage.KeyOf(season.seasonId, day), !season.canClaimToday),
            take: () => ClaimPendingOverlay.EnqueueDailyGiftClaim(AuthRuntimeContext.Uid, season.seasonId, day)
        );
    }

    void AddChocolate()
    {
        // Both numbers come from what the device knows, not from the answers in Read. With none
        // left the state is OutOfReach, never Taken.
        int left = TimedChocolateService.Count + SaveLoadDataManager.Instance.Server.chocolate;
        Add(
            ItemIDType.TimedChocolate,
            left,
            title: ExchangeGoods.NameOf(ItemIDType.Chocolate),
            about: Game.Of<Texts>().Get("server.chocolate"),
            TimedChocolateService.IsBusy ? ClaimState.UnderWay
                : left > 0 ? ClaimState.Open
                : ClaimState.OutOfReach,
            take: static () => TimedChocolateService.UseAsync(1, null, discard: false)
        );
    }

    void AddExchange(ShopExchangeShopPageFb page, ShopExchangeShopItemFb cost, ShopExchangeShopItemFb gain)
    {
        (ItemIDType paid, ItemIDType won) = (ItemOf(cost.itemKey), ItemOf(gain.itemKey));
        // Exchanges that are still pending are taken off what the shop allows: 3 remaining with 1
        // pending leaves 2.
        int underWay = ExchangePendingOverlay.GetPendingQuantityForExchange(cost.exchangeId),
            left = cost.remainingPurchaseCount - underWay;
        // What pending exchanges will cost is already spoken for. With 100 owned, 60 reserved and
        // a price of 50, only 40 are free, so the offer is out of reach.
        bool canPay =
            AccountItems.CountOf(SaveLoadDataManager.Instance.Server, paid)
                - ExchangePendingOverlay.GetPendingCostReservation(paid)
            >= cost.amount;
        // An offer can be taken several times, so quantities decide here instead of StateOf. With
        // 1 remaining and 1 pending, none is left and it is under way; with 0 and 0 it is taken.
        ClaimState whenNoneLeft = underWay > 0 ? ClaimState.UnderWay : ClaimState.Taken,
            whenSomeLeft = canPay ? ClaimState.Open : ClaimState.OutOfReach;
        Add(
            won,
            gain.amount,
            title: ExchangeGoods.NameOf(won),
            about: Game.Of<Texts>().Format("server.exchange", cost.amount, ExchangeGoods.NameOf(paid), left),
            left < 1 ? whenNoneLeft : whenSomeLeft,
            take: () =>
                ExchangePendingOverlay.EnqueueExchange(
                    AuthRuntimeContext.Uid,
                    $"shop_exchange:{cost.exchangeId}:q:1:{PurseCalls.NewKey}",
                    new()
                    {
                        exchangeId = cost.exchangeId,
                        pageId = page.pageId,
                        currencyAccountId = page.currencyAccountId,
                        quantity = 1,
                        costItemKey = cost.itemKey,
                        totalCost = cost.amount,
                        rewardItemKey = gain.itemKey,
                        totalReward = gain.amount,
                        costItemIdType = (int)paid,
                        rewardItemIdType = (int)won,
                    }
                )
        );
    }

    /// <summary>
    /// The queue goes before the server's word: a claim whose key is remembered stays under way
    /// even if the answer calls it taken, until a later Read no longer finds the key.
    /// </summary>
    ClaimState StateOf(string key, bool isTaken) =>
        _underWay.Contains(key) ? ClaimState.UnderWay
        : isTaken ? ClaimState.Taken
        : ClaimState.Open;

    void Add(ItemIDType gift, int count, string title, string about, ClaimState state, Func<Task<bool>> take)
    {
        // The action returns at once, and Watch is given the task that goes on.
        _found.Add(new(gift, count, title, about, state, () => Take().Watch("taking a reward")));

        async Task Take()
        {
            // The queue is flushed only if take reports true. The account is looked up when the
            // claim is taken, not when the list was made.
            if (await take())
                await DurableOutboundQueue.TryFlushAsync(AuthRuntimeContext.Uid);
        }
    }

    /// <summary>
    /// An unknown name throws, so a single such item in a mail, gift or offer ends the whole Read
    /// without a list.
    /// </summary>
    static ItemIDType ItemOf(string name) =>
        AccountItems.ItemOf(name) ?? throw new InvalidOperationException($"There is no item {name}.");
}
