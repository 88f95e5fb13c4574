/*
 * Checks which limited packages the server offers, which one it lets open by itself, and when it
 * takes payment for them. A test does something on the server or moves the clock, calls Sync as a
 * device would, and reads the offers and the one package picked to pop up. Activate then reports
 * that package as seen, which starts its time and counts against the pop-ups of the day. Pay shows
 * that the same rules hold for money. Each test has its own account, and those that need offers
 * start it with the store on trial.
 */
using Server;
using Xunit;

public sealed class OffersTests
{
    const string First = "limited_package_startadventure",
        Tickets = "limited_package_refill_equipment_ticket",
        Catalyst = "limited_package_refill_catalyst";

    [Fact]
    public async Task A_closed_shop_offers_nothing_whatever_a_device_tells()
    {
        // Started without a store mode, the account meets a closed shop.
        await using OneAccount account = await OneAccount.Start();
        IapLimitedOfferSyncResponse told = await Sync(
            account,
            new()
            {
                ticketReplenishmentRequested = true,
                stepUpIntroEligible = true,
                heroPickUpTutorialDone = true,
            }
        );
        Assert.Equal((false, 0, ""), (told.Enabled, told.Offers.Count, told.AutoPopupPackageId));
        // The call is handed over as a lambda so that Refusal starts it itself and can give back
        // the failure as text.
        Assert.EndsWith("FAILED_PRECONDITION", await OneAccount.Refusal(() => Activate(account, First, "first")));
    }

    [Fact]
    public async Task What_a_device_says_of_its_lessons_and_clears_brings_no_offer()
    {
        await using OneAccount account = await OneAccount.Start(store: StoreMode.Trial);
        Assert.Empty(
            (
                await Sync(
                    account,
                    new()
                    {
                        heroPickUpTutorialDone = true,
                        highestNormalStageCleared = 9,
                        runCount = 9,
                        epicEquipLimitedPackageEligible = true,
                    }
                )
            ).Offers
        );
        // The payment is checked as well as the list: a package that was not offered is refused
        // with the same code as one that is used up.
        Assert.Equal("ERR_PURCHASE_LIMIT", (await account.Pay(First)).error);
    }

    [Fact]
    public async Task An_offer_comes_by_what_was_done_and_its_time_begins_when_it_is_seen()
    {
        await using OneAccount account = await OneAccount.Start(store: StoreMode.Trial);
        // This call makes the offer appear; the flag of the same meaning in a sync request does
        // not.
        await account.Ask<TutorialSetDoneResponse>("tutorialSetHeroPickUpDone");
        IapLimitedOfferSyncResponse told = await Sync(account, new());
        IapLimitedOfferStateFb offer = Assert.Single(told.Offers);
        Assert.Equal(
            (First, "new", true, true, First, "first"),
            (
                offer.PackageId,
                offer.Status,
                offer.ShowNew,
                offer.Eligible,
                told.AutoPopupPackageId,
                told.AutoPopupSource
            )
        );

        // 72 hours are longer than the 48 the offer lasts, so it would be over by now if its time
        // ran from the lesson and not from the first activation.
        account.WaitMinutes(72 * 60);
        long now = account.Clock.GetUtcNow().ToUnixTimeMilliseconds();
        IapLimitedOfferActivateResponse begun = await Activate(account, First, "first");
        Assert.Equal((true, now, now + 48 * 3_600_000L), (begun.WindowStarted, begun.FirstSeenAt, begun.ExpiresAt));
        account.WaitMinutes(60);
        // A second activation an hour later starts no new window and keeps the old end.
        IapLimitedOfferActivateResponse again = await Activate(account, First, "manual");
        Assert.Equal((false, begun.ExpiresAt), (again.WindowStarted, again.ExpiresAt));
        IapLimitedOfferSyncResponse later = await Sync(account, new());
        Assert.Equal(("active", ""), (later.Offers[0].Status, later.AutoPopupPackageId));

        // One hour and 47 more make exactly 48, so the offer is already over at the very
        // millisecond of ExpiresAt.
        account.WaitMinutes(47 * 60);
        IapLimitedOfferStateFb over = (await Sync(account, new())).Offers[0];
        // An expired offer stays in the list and stays eligible, so Eligible alone does not mean
        // that it can be bought.
        Assert.Equal(("expired", true), (over.Status, over.Eligible));
        Assert.Equal("ERR_PURCHASE_LIMIT", (await account.Pay(First)).error);
        Assert.EndsWith("FAILED_PRECONDITION", await OneAccount.Refusal(() => Activate(account, First, "first")));
    }

    [Fact]
    public async Task Two_open_by_themselves_on_the_first_day_then_one_a_day_and_none_after_not_today()
    {
        await using OneAccount account = await OneAccount.Start(store: StoreMode.Trial);
        await account.Ask<BootstrapUserResponse>("gameAuthBootstrapUser", new BootstrapUserRequest());
        // The id comes from the server, so that the request for supplies below names a board that
        // is there.
        string board = (
            await account.Ask<GachaDimensionSummonConfigResponse>(
                "gachaGetDimensionSummonConfig",
                new GachaDimensionSummonConfigRequest()
            )
        )
            .banners[0]
            .id;
        await account.Ask<TutorialSetDoneResponse>("tutorialSetHeroPickUpDone");
        Assert.Equal(First, await Open());
        account.WaitMinutes(10);
        // Of several offers the newest opens, since he needs that one now.
        Assert.Equal(Tickets, await Open(new() { ticketReplenishmentRequested = true }));
        // Two have opened on this first day, so the third has to wait. The wish is kept: it opens
        // on the fourth day, at the end of this test.
        Assert.Equal("", await Open(new() { pickupReplenishmentBannerId = board }));
        account.WaitDays(1);
        // One suppressed package silences the others too. The list holds for this request alone,
        // as the next one opens the catalyst. Sync is used here and not Open, since there is
        // nothing to activate.
        Assert.Equal("", (await Sync(account, new() { suppressedPackageIds = [Tickets] })).AutoPopupPackageId);
        Assert.Equal(Catalyst, await Open());
        account.WaitMinutes(10);
        Assert.Equal("", await Open());
        account.WaitDays(1);
        // Unlike the list in a request, this event is kept by the server: the plain request after
        // it gets no pop-up of any package until the day is over.
        await account.Ask<IapLimitedOfferEventResponse>(
            "iapRecordLimitedPackageOfferEvent",
            new IapLimitedOfferEventRequest
            {
                eventType = "suppress_today",
                packageId = First,
                eventId = "1",
            }
        );
        Assert.Equal("", await Open());
        account.WaitDays(1);
        Assert.Equal("limited_package_refill_pickup", await Open());

        // Plays the device: asks, and activates what is to open, so that the server counts it as
        // opened. An empty pick means that nothing opens, and then nothing is activated.
        async Task<string> Open(IapLimitedOfferSyncRequest? asked = null)
        {
            string pick = (await Sync(account, asked ?? new())).AutoPopupPackageId;
            if (pick.Length > 0)
                await Activate(account, pick, "first");
            return pick;
        }
    }

    [Fact]
    public async Task What_opened_while_the_clock_was_ahead_keeps_no_offer_from_opening_today()
    {
        await using OneAccount account = await OneAccount.Start(store: StoreMode.Trial);
        await account.Ask<BootstrapUserResponse>("gameAuthBootstrapUser", new BootstrapUserRequest());
        await account.Ask<TutorialSetDoneResponse>("tutorialSetHeroPickUpDone");
        account.WaitDays(101);
        Assert.Equal(First, (await Sync(account, new())).AutoPopupPackageId);
        await Activate(account, First, "first");
        // The clock goes back to one day after the start (101 - 100), which leaves the activation
        // of the first offer 100 days in the future. It must not use up today's pop-up.
        account.WaitDays(-100);
        IapLimitedOfferSyncResponse told = await Sync(account, new() { ticketReplenishmentRequested = true });
        Assert.Equal(Tickets, told.AutoPopupPackageId);
    }

    [Fact]
    public async Task Steps_are_sold_one_after_the_other_and_shown_once()
    {
        await using OneAccount account = await OneAccount.Start(store: StoreMode.Trial);
        await account.Ask<BootstrapUserResponse>("gameAuthBootstrapUser", new BootstrapUserRequest());
        // The device's word is not enough while the lesson is not done on the server; after it,
        // the same request brings the steps.
        Assert.Equal("", (await Sync(account, new() { stepUpIntroEligible = true })).AutoPopupPackageId);
        await account.Ask<TutorialSetDoneResponse>("tutorialSetHeroPickUpDone");
        Assert.Equal("step_up_06", (await Sync(account, new() { stepUpIntroEligible = true })).AutoPopupPackageId);
        // An offer without a time limit still notes when it was seen. Its ExpiresAt of 0 means no
        // end, not one long past.
        Assert.True(
            await Activate(account, "step_up_06", "first") is { UnlimitedTime: true, FirstSeenAt: > 0, ExpiresAt: 0 }
        );
        Assert.Equal(First, (await Sync(account, new() { stepUpIntroEligible = true })).AutoPopupPackageId);
        // The second step is refused until the first is paid, with the code that is used for a
        // limit.
        Assert.Equal("ERR_PURCHASE_LIMIT", (await account.Pay("limited_bundle_step_2")).error);
        Assert.Equal("", (await account.Pay("limited_bundle_step_1")).error);
        Assert.Equal("", (await account.Pay("limited_bundle_step_2")).error);
    }

    [Fact]
    public async Task Supplies_are_sold_twice_while_a_board_is_there()
    {
        await using OneAccount account = await OneAccount.Start(store: StoreMode.Trial);
        PackageEntry supplies = (
            await account.Ask<IapPackageCatalogResponse>("gameIapGetPackageCatalog", new IapPackageCatalogRequest())
        ).Packages.Single(static package => package.Category == "pickup");
        // Boards are dated in seconds, not in milliseconds as offers are. The start belongs to a
        // board and the end does not, so two that follow each other do not both match and Single
        // finds one.
        long now = account.Clock.GetUtcNow().ToUnixTimeSeconds();
        string board = supplies.Pickups.Single(one => one.startUtc <= now && now < one.endUtc).periodId;
        // The device has not said for which board they are meant.
        Assert.Equal("ERR_PURCHASE_LIMIT", (await account.Pay(supplies.Id)).error);
        for (int times = 0; times < 2; times++)
        {
            StorePayResponse paid = await Pay();
            Assert.Equal("", paid.error);
            await Take(paid.order.transactionId);
        }
        Assert.Equal("ERR_PURCHASE_LIMIT", (await Pay()).error);

        // The board is named in a prepared intent, whose id travels to the store as profileId.
        // Each payment prepares its own; a payment without one is refused, as above.
        async Task<StorePayResponse> Pay()
        {
            PreparePickupPackagePurchaseResponse meant = await account.Ask<PreparePickupPackagePurchaseResponse>(
                "iapPreparePickupPackagePurchase",
                new PreparePickupPackagePurchaseRequest { internalProductId = supplies.Id, periodId = board }
            );
            return await account.Ask<StorePayResponse>(
                "storePay",
                new StorePayRequest { productId = supplies.Id, profileId = meant.intentId }
            );
        }

        // Finishes a purchase before the next is made: it is verified first and confirmed to the
        // store after that. The transaction id also serves as token and as key.
        async Task Take(string transaction)
        {
            await account.Ask<IapVerifyPurchaseResponse>(
                "gameIapVerifyPurchase",
                new IapVerifyPurchaseRequest
                {
                    platform = "google",
                    purchaseToken = transaction,
                    idempotencyKey = transaction,
                }
            );
            await account.Ask<StoreConfirmResponse>(
                "storeConfirm",
                new StoreConfirmRequest { transactionId = transaction }
            );
        }
    }

    /// <summary>
    /// An empty request is a device that claims nothing, so whatever comes back rests on what the
    /// server knows.
    /// </summary>
    static Task<IapLimitedOfferSyncResponse> Sync(OneAccount account, IapLimitedOfferSyncRequest asked) =>
        account.Ask<IapLimitedOfferSyncResponse>("iapSyncLimitedPackageOffers", asked);

    static Task<IapLimitedOfferActivateResponse> Activate(OneAccount account, string package, string source) =>
        account.Ask<IapLimitedOfferActivateResponse>(
            "iapActivateLimitedPackageOffer",
            new IapLimitedOfferActivateRequest { packageId = package, source = source }
        );
}
