/*
 * Buys products through the server's named functions and checks what the account ends up with. A
 * purchase runs in three steps: Pay makes an order, Verify hands in its transaction id as a
 * receipt and brings the goods, and Confirm closes the order. Their sequence matters, for a
 * confirmation is refused as long as the goods have not been given. Tests that sell something
 * start their account with StoreMode.Trial, as the shop is closed without it. Where a purchase
 * depends on time, the test sets the account's clock forward or back.
 */
using System.Text.Json;
using Server;
using Xunit;

public sealed class StoreTests
{
    /// <summary>
    /// With no store mode given, the product is still listed, but at price 0 and not for sale, and
    /// the catalog of packages is empty. Paying in spite of that must be refused by name, since a
    /// client may ask without having looked.
    /// </summary>
    [Fact]
    public async Task A_closed_store_sells_nothing_and_says_so()
    {
        await using OneAccount account = await OneAccount.Start();
        StoreProductFb product = (
            await account.Ask<StoreGetProductsResponse>(
                "storeGetProducts",
                new StoreGetProductsRequest { productIds = ["shinecrystal_20"] }
            )
        ).products[0];
        Assert.Equal((false, 0), (product.isForSale, product.price));
        Assert.Empty(
            (
                await account.Ask<IapPackageCatalogResponse>("gameIapGetPackageCatalog", new IapPackageCatalogRequest())
            ).Packages
        );
        Assert.Equal("ERR_NOT_FOR_SALE", (await account.Pay("shinecrystal_20")).error);
    }

    /// <summary>
    /// The last two numbers are what the account holds after the first purchase and after trying a
    /// second. The 600 crystals leave 1500 at first and add a plain 600 the next time, which makes
    /// 2100. The daily package stays at 400 because its second sale is refused, and the tickets add
    /// 12 both times.
    /// </summary>
    [Theory]
    [InlineData("shinecrystal_600", "StarGem", 1500, 2100)]
    [InlineData("package_daily_gems", "StarGem", 400, 400)]
    [InlineData("fashion_ticket_12", "skin_ticket", 12, 24)]
    public async Task What_was_paid_is_given_once(string product, string what, int afterFirst, int afterSecond)
    {
        await using OneAccount account = await OneAccount.Start(store: StoreMode.Trial);
        StoreOrderFb order = (await account.Pay(product)).order;
        // The first order is paid but its goods are still to be given, so the same product can't
        // be paid for again.
        Assert.Equal("ERR_ALREADY_PAID", (await account.Pay(product)).error);
        // Confirming takes an order off the list. If that worked before the goods were given, the
        // player would have paid and have nothing left to claim.
        Assert.False((await Confirm(account, order)).ok);
        Assert.Equal("granted", (await Verify(account, order.transactionId)).status);
        // The same receipt again is no error, but it must add nothing, which the count on the next
        // line shows.
        Assert.Equal("already_granted", (await Verify(account, order.transactionId)).status);
        Assert.Equal(afterFirst, await Count(account, what));
        Assert.True((await Confirm(account, order)).ok);
        // With the order closed, the payment further down is no longer answered with
        // ERR_ALREADY_PAID.
        Assert.Empty((await account.Ask<StoreGetOrdersResponse>("storeGetOrders")).orders);
        // Another device may still hold the receipt.
        Assert.Equal("already_granted", (await Verify(account, order.transactionId)).status);

        StorePayResponse second = await account.Pay(product);
        // Both answers are right here, as the three products differ in how often they may be
        // bought. Whether the goods fit the answer is settled by the count at the end.
        if (second.ok)
            Assert.Equal("granted", (await Verify(account, second.order.transactionId)).status);
        else
            Assert.Equal("ERR_PURCHASE_LIMIT", second.error);
        Assert.Equal(afterSecond, await Count(account, what));
    }

    /// <summary>Whoever has bought it on one machine must not read on another that the next one is doubled.</summary>
    [Fact]
    public async Task Each_pack_of_gems_is_told_to_have_given_its_bonus()
    {
        await using OneAccount account = await OneAccount.Start(store: StoreMode.Trial);
        // The packs come from the server's own table, so one that is added there with a bonus is
        // bought here as well.
        List<FixedPack> packs = [.. FixedProducts.Packs.Where(static pack => pack.HasBonus)];
        foreach (FixedPack pack in packs)
            await Verify(account, (await account.Pay(pack.Product)).order.transactionId);
        IapShineCrystalTierFirstPurchaseStateResponse told =
            await account.Ask<IapShineCrystalTierFirstPurchaseStateResponse>(
                "iapGetShineCrystalTierFirstPurchaseState"
            );
        // Counts the public fields of the answer that hold true, so that no pack has to be named
        // here. Any other public field that is true would be counted too and upset the sum.
        Assert.Equal(packs.Count, told.GetType().GetFields().Count(field => field.GetValue(told) is true));
    }

    [Theory, InlineData("shinecrystal_600"), InlineData("package_daily_gems"), InlineData("fashion_ticket_12")]
    public async Task A_receipt_of_somebody_else_or_of_nobody_gives_nothing(string product)
    {
        await using OneAccount account = await OneAccount.Start(store: StoreMode.Trial);
        StoreOrderFb order = (await account.Pay(product)).order;
        // The second player signs in on the same server, where the order is known. Receipt builds
        // the same request for both players, even with the same idempotency key, so the refusal
        // can only come from who is asking.
        TestPlayer other = await TestPlayer.SignIn(account.Server, 2);
        IapVerifyPurchaseResponse stolen = await other.Ask<IapVerifyPurchaseResponse>(
            "gameIapVerifyPurchase",
            Receipt(order.transactionId)
        );
        // The empty ownerUid matters as much as the status: the answer doesn't tell whose receipt
        // it is.
        Assert.Equal(("rejected_other_uid", ""), (stolen.status, stolen.ownerUid));
        // No order ends in such a letter.
        Assert.Equal("rejected_unknown_order", (await Verify(account, order.transactionId[..^1] + "x")).status);
        // Neither refusal has used up the receipt, and the buyer still gets the goods.
        Assert.Equal("granted", (await Verify(account, order.transactionId)).status);
    }

    /// <summary>
    /// An order to be paid later goes through the same Verify as others, but answers
    /// pending_payment until its seconds have run out. It can then be verified again with the same
    /// transaction id.
    /// </summary>
    [Fact]
    public async Task Who_pays_later_gets_it_later_and_a_repeated_press_pays_once()
    {
        await using OneAccount account = await OneAccount.Start(store: StoreMode.Trial);
        var wish = new StorePayRequest
        {
            productId = "shinecrystal_20",
            isLater = true,
            idempotencyKey = "press",
        };
        StoreOrderFb order = (await account.Ask<StorePayResponse>("storePay", wish)).order;
        // The request is sent twice with the same idempotency key, and the second answer must name
        // the first order instead of making another.
        Assert.Equal(order.transactionId, (await account.Ask<StorePayResponse>("storePay", wish)).order.transactionId);
        Assert.Equal(30, order.secondsToPay);
        Assert.Equal("pending_payment", (await Verify(account, order.transactionId)).status);
        // Half a minute is exactly the 30 seconds of the order, so this also checks the edge: at 0
        // seconds left it counts as paid.
        account.WaitMinutes(0.5);
        Assert.Equal(0, (await account.Ask<StoreGetOrdersResponse>("storeGetOrders")).orders[0].secondsToPay);
        Assert.Equal("granted", (await Verify(account, order.transactionId)).status);
    }

    [Fact]
    public async Task What_was_paid_while_the_clock_was_ahead_is_given_once_it_is_right_again()
    {
        await using OneAccount account = await OneAccount.Start(store: StoreMode.Trial);
        DateTimeOffset right = account.Clock.GetUtcNow();
        // The order is made 40 days ahead, and then the clock is set back. Seen from there it was
        // paid in the future, and by the clock alone the player would have to wait 3456000
        // seconds. It must show 0 and be granted at once.
        account.Clock.Advance(TimeSpan.FromDays(40));
        StoreOrderFb order = (await account.Pay("shinecrystal_20")).order;
        account.Clock.AdjustTime(right);
        Assert.Equal(0, (await account.Ask<StoreGetOrdersResponse>("storeGetOrders")).orders[0].secondsToPay);
        Assert.Equal("granted", (await Verify(account, order.transactionId)).status);
    }

    /// <summary>
    /// The receipt is JSON whose Payload is a string that holds JSON, whose json is again a string
    /// that holds the purchase. Each layer has to be written as text, since GetString throws on an
    /// object, and the names must match in upper and lower case. The innermost purchaseToken is the
    /// order's transaction id, which is what Verify sends.
    /// </summary>
    [Fact]
    public async Task A_receipt_is_a_text_in_a_text_in_a_text()
    {
        await using OneAccount account = await OneAccount.Start(store: StoreMode.Trial);
        StoreOrderFb order = (await account.Pay("shinecrystal_20")).order;
        using JsonDocument receipt = JsonDocument.Parse(order.receipt),
            payload = JsonDocument.Parse(receipt.RootElement.GetProperty("Payload").GetString()),
            data = JsonDocument.Parse(payload.RootElement.GetProperty("json").GetString());
        Assert.Equal(
            (order.transactionId, "shinecrystal_20"),
            (
                data.RootElement.GetProperty("purchaseToken").GetString(),
                data.RootElement.GetProperty("productId").GetString()
            )
        );
    }

    [Fact]
    public async Task Members_get_a_letter_a_day_and_a_pass_is_sold_once()
    {
        await using OneAccount account = await OneAccount.Start(store: StoreMode.Trial);
        Assert.Equal(["membership_mining"], await Buy(account, "mining_membership_28d"));
        Assert.Equal(1, await Letters(account));
        // Asking twice on one day must not bring a second letter.
        Assert.Equal(1, await Letters(account));
        account.WaitDays(1);
        Assert.Equal(2, await Letters(account));
        // This is day 29 of a membership of 28 days. No new letter comes, and the two earlier ones
        // are gone as well.
        account.WaitDays(28);
        Assert.Equal(0, await Letters(account));

        Assert.Equal(["pass_pass_season_02_premium"], await Buy(account, "battlepass_premium"));
        // Buy has already confirmed the first order, so this refusal comes from the limit of the
        // pass and not from an open order.
        Assert.Equal("ERR_PURCHASE_LIMIT", (await account.Pay("battlepass_premium")).error);
    }

    /// <summary>Two devices may offer it to him at once, and each stage that he clears gives it, too.</summary>
    [Fact]
    public async Task No_day_of_a_membership_is_lost_that_was_paid_for()
    {
        const string Food = "fullness_membership_28d";
        await using OneAccount account = await OneAccount.Start(store: StoreMode.Trial);
        // The second purchase is made while the first still runs and must be added to its end: 28
        // + 28 = 56 days from the beginning. The stages cleared afterwards give the membership
        // too, and must not cut the paid days short.
        await Buy(account, Food);
        await Buy(account, Food);
        await account.WinFirst(5);
        // Single demands that both purchases stand as one entitlement with one end, and throws if
        // there are two.
        IapEntitlementInfo told = (
            await account.Ask<IapRestoreEntitlementsResponse>(
                "iapRestoreEntitlements",
                new IapRestoreEntitlementsRequest()
            )
        ).entitlements.Single(static one => one.entitlementId == Membership.Fullness);
        // Rounding to one decimal allows about 72 minutes either way.
        Assert.Equal(
            56,
            (DateTimeOffset.FromUnixTimeMilliseconds(told.expiresAtEpochMs) - OneAccount.Begin).TotalDays,
            precision: 1
        );
    }

    /// <summary>The tests begin on the first of January 2026, a Thursday, at nine in Korea.</summary>
    [Theory]
    [InlineData("package_daily_gems", 0.75, 0.875)]
    [InlineData("package_weekly_gems", 3.75, 3.875)]
    [InlineData("package_monthly_gems", 30.75, 30.875)]
    public async Task A_package_can_be_bought_again_when_its_time_is_over(
        string package,
        double daysBefore,
        double daysAfter
    )
    {
        // The two numbers are days after the purchase, one shortly before the package opens again
        // and one shortly after. From Thursday at nine, 0.75 and 0.875 days lead to three and six
        // in the morning of Friday, 3.75 and 3.875 to the same hours of Monday, and 30.75 and
        // 30.875 to those of the first of February. So a period ends in the early morning in
        // Korea, not a fixed time after the purchase.
        await using OneAccount account = await OneAccount.Start(store: StoreMode.Trial);
        DateTimeOffset first = account.Clock.GetUtcNow();
        await Buy(account, package);
        account.Clock.AdjustTime(first.AddDays(daysBefore));
        (IapPackagePurchaseAvailabilityEntryFb state, DateTimeOffset now) = await State(account, package);
        // The answer must also carry the server's own time, equal to the test's clock to the last
        // digit.
        Assert.Equal(
            (false, 1, 1, account.Clock.GetUtcNow()),
            (state.CanPurchase, state.PurchasedCount, state.LimitCount, now)
        );
        Assert.InRange((DateTimeOffset.Parse(state.NextEligibleAt, null) - first).TotalDays, daysBefore, daysAfter);
        account.Clock.AdjustTime(first.AddDays(daysAfter));
        IapPackagePurchaseAvailabilityEntryFb after = (await State(account, package)).State;
        Assert.Equal((true, 0), (after.CanPurchase, after.PurchasedCount));
        // This purchase falls into the next period and is needed for the last step.
        await Buy(account, package);
        // The clock was ahead, and is right again.
        account.Clock.AdjustTime(first.AddDays(daysBefore));
        // Back in the first period, the count is 1: the first purchase counts again, and the one
        // that now lies ahead does not.
        IapPackagePurchaseAvailabilityEntryFb again = (await State(account, package)).State;
        Assert.Equal((false, 1), (again.CanPurchase, again.PurchasedCount));
    }

    /// <summary>
    /// The server answers for all packages at once. This picks the row of one of them and parses
    /// the server's time, so that a test can compare both with its clock.
    /// </summary>
    static async Task<(IapPackagePurchaseAvailabilityEntryFb State, DateTimeOffset Now)> State(
        OneAccount account,
        string package
    )
    {
        IapPackagePurchaseAvailabilityResponse answer = await account.Ask<IapPackagePurchaseAvailabilityResponse>(
            "gameIapGetPackagePurchaseAvailability",
            new IapPackagePurchaseAvailabilityRequest()
        );
        // A package without a row can't be bought.
        Assert.Equal(OneAccount.Content.All<StorePackage>().Count(), answer.Products.Count);
        return (
            answer.Products.Single(product => product.ProductId == package),
            DateTimeOffset.Parse(answer.ServerTimeUtc, null)
        );
    }

    /// <summary>
    /// Goes the whole way of a purchase and insists on success at every step, so a test that uses
    /// it fails where the purchase broke. Returns the entitlements that the receipt brought.
    /// </summary>
    static async Task<List<string>> Buy(OneAccount account, string product)
    {
        StorePayResponse paid = await account.Pay(product);
        Assert.Equal("", paid.error);
        IapVerifyPurchaseResponse given = await Verify(account, paid.order.transactionId);
        Assert.Equal("granted", given.status);
        Assert.True((await Confirm(account, paid.order)).ok);
        return given.appliedEntitlements;
    }

    /// <summary>
    /// Counts by the beginning of the mailId, so that letters of another kind don't disturb the
    /// sum.
    /// </summary>
    static async Task<int> Letters(OneAccount account) =>
        (await account.Letters()).Count(static letter =>
            letter.mailId.StartsWith("membership_mining_", StringComparison.Ordinal)
        );

    static Task<StoreConfirmResponse> Confirm(OneAccount account, StoreOrderFb order) =>
        account.Ask<StoreConfirmResponse>(
            "storeConfirm",
            new StoreConfirmRequest { transactionId = order.transactionId }
        );

    static Task<IapVerifyPurchaseResponse> Verify(OneAccount account, string token) =>
        account.Ask<IapVerifyPurchaseResponse>("gameIapVerifyPurchase", Receipt(token));

    /// <summary>
    /// The key is made from the token, so the same receipt is sent with the same key each time, and
    /// two receipts never share one.
    /// </summary>
    static IapVerifyPurchaseRequest Receipt(string token) =>
        new()
        {
            platform = "google",
            purchaseToken = token,
            idempotencyKey = "k" + token,
        };

    /// <summary>
    /// Gems are a balance, while other goods lie in the bag. Single throws if the bag has no such
    /// entry, so call this for an item only once it has been given.
    /// </summary>
    static async Task<int> Count(OneAccount account, string what) =>
        what == "StarGem"
            ? await account.Balance(what)
            : (await account.Bag()).entries.Single(entry => entry.itemId == what).count;
}
