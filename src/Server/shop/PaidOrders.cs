namespace Server;

/// <summary>Delivers what players have paid for: each order once, and only to the account that has paid.</summary>
sealed class PaidOrders
{
    const string Granted = "granted",
        AlreadyGranted = "already_granted",
        OfOther = "rejected_other_uid",
        Unknown = "rejected_unknown_order",
        Unpaid = "pending_payment";

    /// <summary>
    /// The packs of star gems that the player has bought before. The first purchase of each pack gives twice as much.
    /// </summary>
    public List<string> gemPacks = [];

    [Function("gameIapVerifyPurchase", KnowsRepeats = true)]
    static IapVerifyPurchaseResponse Verify(Account account, IapVerifyPurchaseRequest asked)
    {
        // Only the stored order counts, whatever else the request says.
        if (StoreOrders.Find(account, asked.purchaseToken) is not { } order)
            return new() { status = StoreOrder.IsOfOther(account, asked.purchaseToken) ? OfOther : Unknown };
        if (!order.IsPaid(account))
            return new() { status = Unpaid };
        bool isFirst = order.grantedAtMs == 0;
        if (isFirst)
            Give(account, order);
        return new()
        {
            status = isFirst ? Granted : AlreadyGranted,
            idempotent = !isFirst,
            ledgerId = order.id,
            orderId = order.id,
            storeProductId = order.product,
            internalProductId = order.product,
            appliedEntitlements = EntitlementsOf(order),
            balances =
            [
                .. Purse
                    .Of(account)
                    .Balances()
                    .Select(static entry => new VerifyPurchaseBalanceEntry
                    {
                        currency = entry.currency,
                        amount = entry.amount,
                    }),
            ],
        };
    }

    [Function("iapGetShineCrystalTierFirstPurchaseState")]
    static IapShineCrystalTierFirstPurchaseStateResponse TellGemPacks(Account account)
    {
        List<string> bought = account.Get<PaidOrders>().gemPacks;
        return new()
        {
            HasPurchasedShineCrystal20 = bought.Contains("shinecrystal_20"),
            HasPurchasedShineCrystal120 = bought.Contains("shinecrystal_120"),
            HasPurchasedShineCrystal600 = bought.Contains("shinecrystal_600"),
            HasPurchasedShineCrystal1200 = bought.Contains("shinecrystal_1200"),
            HasPurchasedShineCrystal2000 = bought.Contains("shinecrystal_2000"),
            HasPurchasedShineCrystal5000 = bought.Contains("shinecrystal_5000"),
        };
    }

    [Function("iapPreflight", IsOpenToAll = true)]
    static IapPreflightResponse MayPay(Account account)
    {
        AccountStatusGetResponse standing = account.Get<AccountProfile>().standing.ToResponse(account);
        return new()
        {
            uid = account.Id,
            requiresGuestWarning = account.Get<OwnLogins>().IsGuest,
            accountStatus = standing.status,
            accountStatusReason = standing.reason,
            suspendedUntil = standing.suspendedUntil,
            bannedAt = standing.bannedAt,
            deletionScheduledAt = standing.deletionScheduledAt,
        };
    }

    static List<string> EntitlementsOf(StoreOrder order)
    {
        if (order.pass.Length > 0)
            return [PremiumPasses.EntitlementOf(order.pass)];
        return order.membership.Length > 0 ? [order.membership] : [];
    }

    static void Give(Account account, StoreOrder order)
    {
        order.grantedAtMs = account.NowMs;
        List<string> gemPacks = account.Get<PaidOrders>().gemPacks;
        bool isBonus = FixedProducts.Find(order.product) is { HasBonus: true } && !gemPacks.Contains(order.product);
        if (isBonus)
            gemPacks.Add(order.product);
        foreach (Gift gift in order.gifts)
            Rewards.Give(account, gift, isBonus ? FixedProducts.FirstPackTimes : 1);
        if (account.Economy.memberships.Find(one => one.id == order.membership) is { } membership)
            Memberships.Buy(account, membership);
        if (order.pass.Length > 0)
            PremiumPasses.Open(account, order.pass);
    }
}
