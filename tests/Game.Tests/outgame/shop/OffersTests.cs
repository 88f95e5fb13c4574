/*
 * Checks limited offers from the homecoming that opens them to the door that remains, the purchase
 * and their end. OfferCamp sets the scene: Learn lets the first offer open at the next homecoming,
 * ComeHome plays an arrival in the camp, and Close shuts the popup. An open offer holds the
 * arrival, so Whereabouts.IsFreeInCamp tells that nothing has opened or that it has closed again,
 * and Doors lists the offers that the camp still shows. Tests delay chosen server functions
 * through Troubled and DelaySeconds, and move time by shifting Clock.Begin.
 */
using Engine;
using OutGame.Analytics;
using OutGame.Backend;
using OutGame.IAP;
using Server;
using Xunit;

/// <summary>Offers that open when a player comes home to the camp, on the real server.</summary>
public sealed class OffersTests : IDisposable
{
    /// <summary>
    /// The first is the id of both the package and the store product; the others are function names
    /// as the server records them in Calls.
    /// </summary>
    const string First = "limited_package_startadventure",
        Activate = "iapActivateLimitedPackageOffer",
        Sync = "iapSyncLimitedPackageOffers",
        Record = "iapRecordLimitedPackageOfferEvent";

    readonly OfferCamp _camp = new();

    GameDriver Driver => _camp.Driver;
    LimitedPackagePopupUI Popup => _camp.Popup;
    LocalData Local => Driver.Find<SaveLoadDataManager>().Local;

    public void Dispose() => _camp.Dispose();

    /// <summary>
    /// The popup opens before the server has confirmed the offer, and only its buy button waits: it
    /// is dead after 0.5 seconds and live after 2.6, once the delayed activation has been answered.
    /// </summary>
    [Fact]
    public void An_offer_opens_after_a_return_and_can_be_bought_once_the_server_knows_of_it()
    {
        _camp.ComeHome();
        Assert.Equal((true, 0), (Whereabouts.IsFreeInCamp, Doors().Count));
        _camp.Learn();
        Driver.Server.Troubled = [Activate];
        Driver.Server.DelaySeconds = 2;
        _camp.ComeHome();
        Driver.Run(0.5f);
        Assert.True(Popup.IsShowingPackage(First) && _camp.Play.Arrival.Hold.IsHeld);
        Assert.Equal(
            ("First adventure", "<sprite=icons/clock> 2 d", "X3\n<size=52%>value</size>", false),
            (Popup.title.Value, Popup.remainTime.Value, Popup.worth.Value, Popup.buy.isPressable)
        );
        Driver.Run(2.1f);
        Assert.True(Popup.buy.isPressable);
    }

    [Fact]
    public void An_offer_that_was_bought_goes_and_never_comes_again()
    {
        _camp.Learn();
        _camp.ComeHome();
        Driver.StepUntil(() => Popup.buy.isPressable, 5);
        Driver.Run(0.5f);
        Driver.Click(Popup.buy);
        Driver.StepUntil(() => Driver.Game.Scenes.Find<TrialStorePopup>() is { IsOpen: true }, 10);
        Driver.Run(0.4f);
        Driver.Click(Driver.Find<TrialStorePopup>().pay);
        Driver.StepUntil(() => !Popup.IsOpen && Driver.Game.Scenes.Find<RewardPopup>() is { IsOpen: true }, 10);
        Driver.Run(0.5f);
        Driver.Find<RewardPopup>().Close();
        Driver.StepUntil(() => Whereabouts.IsFreeInCamp, 10);
        Assert.Empty(Doors());
        // Except yields distinct values, so this proves that nothing but closing was reported,
        // while several closings would read as one.
        Assert.Equal(
            ["close"],
            _camp
                .Told.Of(AnalyticsEvent.LimitedOfferEvent)
                .Select(static one => one["offer_event"])
                .Except(["new_icon"])
        );
        Assert.Equal(
            [("first", "auto_popup")],
            _camp.Told.Of(AnalyticsEvent.LimitedOfferOpen).Select(static one => (one["open_source"], one["channel"]))
        );
        _camp.ComeHome();
        Assert.True(Whereabouts.IsFreeInCamp);
    }

    [Fact]
    public void What_was_bought_on_another_device_is_no_longer_for_sale_after_one_try()
    {
        _camp.Learn();
        _camp.ComeHome();
        Driver.StepUntil(() => Popup.buy.isPressable, 5);
        Driver.Run(0.5f);
        // These calls go past the shop to the server, so the game still offers the package.
        // Verifying and confirming need the transaction id of the order, so paying comes first.
        StoreOrderFb order = Driver
            .Ask(static ct => BackendClients.Store.PayAsync(new() { productId = First }, ct))
            .order;
        Driver.Ask(ct => BackendClients.Iap.VerifyPurchaseAsync(new() { purchaseToken = order.transactionId }, ct));
        Driver.Ask(ct => BackendClients.Store.ConfirmAsync(new() { transactionId = order.transactionId }, ct));
        Driver.Click(Popup.buy);
        Driver.StepUntil(() => Driver.Game.Scenes.Find<TrialStorePopup>() is { IsOpen: true }, 10);
        Driver.Run(0.4f);
        Driver.Click(Driver.Find<TrialStorePopup>().pay);
        Driver.StepUntil(() => Whereabouts.IsFreeInCamp, 5);
        Assert.Empty(Doors());
    }

    /// <summary>The report says whether an offer was worth its price to him.</summary>
    [Fact]
    public void Whoever_cancels_in_the_store_has_turned_the_offer_down()
    {
        _camp.Learn();
        _camp.ComeHome();
        Driver.StepUntil(() => Popup.buy.isPressable, 5);
        Driver.Run(0.5f);
        Driver.Click(Popup.buy);
        Driver.StepUntil(() => Driver.Game.Scenes.Find<TrialStorePopup>() is { IsOpen: true }, 10);
        Driver.Run(0.4f);
        Driver.Click(Driver.Find<TrialStorePopup>().cancel);
        Driver.Run(1);
        // The server is exchanged after the cancel and before the popup closes, so that the report
        // of the closing lands in Requests, where its body can be read.
        var server = new InstantServer();
        OutGame.Backend.BackendClients.SetIap(new OutGame.Backend.FirebaseIapBackendClient(server));
        _camp.Close();
        Assert.Contains(
            "\"closeReason\":\"dismiss\"",
            server.Requests.Find(static request => request.Function == Record).Body
        );
    }

    /// <summary>He has bought it in the camp, and paid later.</summary>
    [Theory]
    [InlineData(Meanwhile.ReadsHisResult)]
    [InlineData(Meanwhile.ReadsAnotherList)]
    [InlineData(Meanwhile.IsTaught)]
    public void What_comes_late_is_read_once_the_player_has_time_for_it(Meanwhile meanwhile)
    {
        IAPManager.Instance.Purchase("shinecrystal_20");
        Driver.StepUntil(() => Driver.Game.Scenes.Find<TrialStorePopup>() is { IsOpen: true }, 10);
        Driver.Run(0.4f);
        Driver.Click(Driver.Find<TrialStorePopup>().later);
        TransitionCanvasManager covers = Driver.Find<TransitionCanvasManager>();
        TutorialManager lessons = TutorialManager.Instance;
        RewardPopup popup = Popups.Get<RewardPopup>();
        // Each case starts something that must not be interrupted while the late payment comes in:
        // a result panel after a death, a forced lesson, or a reward list with 7 seeds.
        switch (meanwhile)
        {
            case Meanwhile.ReadsHisResult:
                Driver.BeginRun();
                _camp.Play.ActivePlayer.ForceKill();
                Driver.StepUntil(covers.IsResultPanelVisible, 10);
                break;
            case Meanwhile.IsTaught:
                Assert.True(
                    lessons.StartTutorialSequence(
                        TutorialStepType.CampWakeUp,
                        _camp.Play.ActivePlayer.Object,
                        forceStart: true
                    )
                );
                break;
            default:
                PopupCanvasManager.Instance.OpenRewardPopup([new(ItemIDType.StarSeed, 7)]);
                break;
        }
        Driver.StepUntil(static () => UserCurrencyManager.Instance.StarGem > 0, 60);
        Driver.Run(2);
        // The gems have arrived by now, but their list must wait: either the other list still
        // shows x7 or the popup is closed.
        Assert.Equal(meanwhile == Meanwhile.ReadsAnotherList ? "x7" : "", popup.IsOpen ? Amount() : "");
        // The distraction is ended in the way that fits it, and only then may the list of the late
        // purchase, x40, open.
        if (meanwhile == Meanwhile.ReadsHisResult)
            Driver.StepUntil(() => !covers.IsResultPanelVisible(), 20, () => Driver.Press(Key.Enter));
        else if (meanwhile == Meanwhile.IsTaught)
            new Newcomer(Driver, new(1)).Until(() => !lessons.IsRunningSequence, 60);
        else
            Driver.Click(popup.confirmButton);
        Driver.StepUntil(() => popup.IsOpen && Amount() == "x40", 10);
        Assert.False(covers.IsCovered);

        string Amount() => popup.itemsParent.Object.GetInChildren<RewardSlot>().Object.GetInChildren<Text>().Value;
    }

    /// <summary>Content alone adds an offer, without a line of code that names it.</summary>
    [Fact]
    public void A_new_offer_has_a_door_too()
    {
        // The content is changed before the camp is built from it. The right side of the tuple is
        // read in full before anything is assigned, so the added package gets the offer although
        // first.offer becomes null, and just one door is left.
        Content content = SteadyContent.Read();
        StorePackage first = content.Get<StorePackage>(First),
            added = content.Get<StorePackage>("package_daily_gems");
        (added.category, added.offer, first.offer) = (first.category, first.offer, null);
        using var camp = new OfferCamp(content: content);
        camp.Learn();
        camp.ComeHome();
        camp.Close();
        Assert.Equal("Daily bundle", Assert.Single(Doors()).Title);
    }

    [Fact]
    public void The_doors_stand_in_the_order_of_the_catalogue()
    {
        Content content = SteadyContent.Read();
        content.Get<StorePackage>(First).displayOrder = 99;
        using var camp = new OfferCamp(content: content);
        camp.Learn();
        // The ticket request makes a second offer due. With a displayOrder of 99 the first
        // adventure stands behind it, although it was earned first.
        LimitedPackageCampService.NotifyTicketReplenishmentRequested();
        camp.ComeHome();
        camp.Close();
        Assert.Equal(["More gear tickets", "First adventure"], Doors().Select(static door => door.Title));
    }

    [Fact]
    public void Another_channel_is_asked_once_what_is_left()
    {
        _camp.ComeHome();
        Driver.Run(1);
        // Questions from the arrival are counted beforehand, so the difference belongs to the
        // change of channel.
        int asked = Asked();
        OutGame.Auth.ReleaseChannelContext.ApplyFromDto(new() { releaseChannel = "qa" });
        Driver.Run(2);
        Assert.Equal(asked + 1, Asked());

        int Asked() =>
            Driver.Server.Calls.Count(static call => call.Function == "gameIapGetPackagePurchaseAvailability");
    }

    [Fact]
    public void Not_today_means_none_today_and_its_door_stays()
    {
        _camp.Learn();
        _camp.ComeHome();
        Driver.Run(0.5f);
        // The second offer, asked for below, gets its door but doesn't open by itself on the same
        // day. After the clock has moved a day it does.
        Driver.Click(Popup.notToday);
        _camp.Close();
        // The player asks for tickets, for which there is another offer.
        LimitedPackageCampService.NotifyTicketReplenishmentRequested();
        Driver.Run(1);
        _camp.ComeHome();
        Assert.Equal((true, 2), (Whereabouts.IsFreeInCamp, Doors().Count));
        Driver.Run(1);
        _camp.Clock.Begin += TimeSpan.FromDays(1);
        _camp.ComeHome();
        Assert.True(Popup.IsShowingPackage("limited_package_refill_equipment_ticket"));
        _camp.Close();
    }

    [Fact]
    public void What_ends_while_it_is_open_says_so_and_goes()
    {
        _camp.Learn();
        _camp.ComeHome();
        _camp.Close();
        // The offer lasts 48 hours. After 46 hours and a few seconds slightly less than two are
        // left, and a begun hour counts as whole, hence 2 h.
        _camp.Clock.Begin += TimeSpan.FromHours(46);
        Driver.Run(1);
        PopupCanvasManager.Instance.OpenLimitedPackage(First);
        Driver.Run(1);
        Assert.Equal(("<sprite=icons/clock> 2 h", true), (Popup.remainTime.Value, Popup.buy.isPressable));
        _camp.Clock.Begin += TimeSpan.FromHours(2);
        // At the end the popup first says so with a dead button, and closes itself only
        // afterwards, so both states are checked in turn.
        Driver.Run(1.1f);
        Assert.Equal(("Ended", false, true), (Popup.price.Value, Popup.buy.isPressable, Popup.IsOpen));
        Driver.StepUntil(() => Whereabouts.IsFreeInCamp, 3);
        Assert.Empty(Doors());
    }

    [Fact]
    public void An_answer_that_comes_too_late_changes_nothing()
    {
        _camp.Learn();
        _camp.ComeHome();
        Driver.Server.Troubled = [Activate];
        Driver.Server.DelaySeconds = 1;
        // Closed before the server has heard of it.
        Driver.Run(0.5f);
        // The closing comes while the activation is still delayed, and it must nevertheless be
        // reported to the server afterwards.
        Popup.Close();
        Driver.Run(2);
        Assert.Contains(Driver.Server.Calls, static call => call.Function == Record);
        // The player leaves the camp before the answer tells what is offered.
        Driver.Server.Troubled = [Sync];
        Driver.Server.DelaySeconds = 3;
        ICampOffers offers = LimitedPackageCampService.Offers;
        offers.BeginCampArrival();
        Task early = offers.RefreshOnCampArrivalAsync();
        Driver.Run(0.5f);
        Assert.False(LimitedPackageCampService.IsAvailableOnCamp(First));
        // A new arrival makes the answer to the earlier one worthless: when it comes, it may not
        // put the offer into the camp.
        offers.BeginCampArrival();
        Driver.StepUntil(() => early.IsCompleted, 5);
        Assert.False(LimitedPackageCampService.IsAvailableOnCamp(First));
    }

    [Fact]
    public void A_run_that_ends_while_the_server_answers_is_told_the_next_time()
    {
        Driver.Server.Troubled = [Sync];
        Driver.Server.DelaySeconds = 1;
        // Stages are passed in from zero and kept from one, so index 6 becomes 7, and the later
        // death replaces the earlier.
        LimitedPackageCampService.NotifyDeathInStage(1, isCombatDeath: true);
        LimitedPackageCampService.NotifyDeathInStage(6, isCombatDeath: true);
        string first = Local.limitedPackagePendingNormalRunEndEventId;
        int stage = Local.limitedPackagePendingNormalRunEndStageNumber;
        Assert.Equal(
            (32, 7, true),
            (first.Length, stage, Driver.Find<SaveLoadDataManager>().Server.epicEquipLimitedPackageEligible)
        );
        Task asked = LimitedPackageCampService.Offers.RefreshOfferStateForCurrentCampAsync();
        Driver.Run(0.5f);
        // This run ends while the question about the earlier death is unanswered. That answer must
        // not clear the new entry, which holds index 2 as stage 3 and no death.
        LimitedPackageCampService.NotifyNormalRunCleared(2, null, null);
        LimitedPackageCampService.NotifySpecialModeRunEnded();
        Driver.StepUntil(() => asked.IsCompleted, 5);
        Assert.Equal(
            (true, false, 3),
            (
                Local.limitedPackagePendingNormalRunEnd,
                Local.limitedPackagePendingNormalRunEndedInDeath,
                Local.limitedPackagePendingNormalRunEndStageNumber
            )
        );
        Driver.Server.DelaySeconds = 0;
        // The end of the special mode is told first, so the run waits once more.
        Driver.Ask(static _ => LimitedPackageCampService.Offers.RefreshOfferStateForCurrentCampAsync());
        Assert.True(Local.limitedPackagePendingNormalRunEnd);
        // This refresh tells the run itself, and only then is the entry cleared.
        Driver.Ask(static _ => LimitedPackageCampService.Offers.RefreshOfferStateForCurrentCampAsync());
        Assert.False(Local.limitedPackagePendingNormalRunEnd);
    }

    [Fact]
    public void The_steps_are_unlocked_by_the_first_offer_and_dont_come_before_the_next_run()
    {
        string account = LimitedPackageCampService.ResolveAccountScopeUid();
        Driver.Ask(_ => Driver.Find<ShopManager>().RefreshDimensionSummonConfigAsync(forceRefresh: true));
        _camp.Learn();
        _camp.ComeHome();
        _camp.Close();
        // The first offer goes again, so what it has unlocked is in the save.
        Assert.Equal((true, account), (Local.limitedPackageStepUpUnlocked, Local.limitedPackageStepUpUnlockedUid));
        // What is read under another account doesn't count. With the right account the steps still
        // don't open, because no run has ended since.
        LimitedPackageCampService.NotifyStepUpUsageDetailClosed("somebody else");
        Assert.Equal("", Local.limitedPackageStepUpUsageSeenUid);
        LimitedPackageCampService.NotifyStepUpUsageDetailClosed(account);
        _camp.ComeHome();
        Assert.True(Whereabouts.IsFreeInCamp);
    }

    [Fact]
    public void Three_steps_come_after_the_run_and_wait_for_no_server()
    {
        // The steps open within 0.6 seconds though the activation is delayed by 6, and the player
        // can close them meanwhile. The count of activations rises to 2 only after he is free
        // again.
        EarnSteps();
        Driver.Server.Troubled = [Activate];
        Driver.Server.DelaySeconds = 6;
        _camp.ComeHome();
        Driver.Run(0.6f);
        Assert.True(Popup.bundle.IsActive);
        // Only the first step can be bought at the start; the goods of the other two are shown
        // without their button.
        Assert.Equal(
            [(true, "x5"), (false, "x10"), (false, "x20")],
            Popup.steps.Select(static step => (step.buy.Object.IsOn, step.good.slot.amount.Value))
        );
        Driver.Click(Popup.notNow);
        Driver.StepUntil(() => Whereabouts.IsFreeInCamp, 5);
        Assert.Equal(1, Activations());
        Driver.StepUntil(() => Activations() == 2, 7);
        Assert.Equal(2, Doors().Count);

        int Activations() => Driver.Server.Calls.Count(static call => call.Function == Activate);
    }

    [Fact]
    public void After_the_steps_a_package_opens_as_usual()
    {
        EarnSteps();
        _camp.ComeHome();
        Driver.Run(0.6f);
        Assert.True(Popup.bundle.IsActive);
        Driver.Click(Popup.notNow);
        Driver.StepUntil(() => Whereabouts.IsFreeInCamp, 5);
        // The same popup serves the bundle and a single package, so nothing of the steps may
        // remain that blocks the buy button.
        PopupCanvasManager.Instance.OpenLimitedPackage(First);
        Driver.Run(1);
        Assert.True(Popup.buy.isPressable);
        _camp.Close();
        _camp.ComeHome();
        Assert.True(Whereabouts.IsFreeInCamp);
    }

    [Fact]
    public void Supplies_are_there_as_long_as_a_board_and_its_player_are()
    {
        // The text for the remaining time shows a number of pieces here, and there is no button to
        // put it off for today. Once the clock is 14 days on, the popup closes by itself.
        Assert.True(Popup.OpenPickupPackage(null, null));
        Driver.Run(0.5f);
        Assert.Equal(
            ("2 left", false, true),
            (Popup.remainTime.Value, Popup.notToday.Object.IsOn, Popup.buy.isPressable)
        );
        _camp.Clock.Begin += TimeSpan.FromDays(14);
        Driver.StepUntil(() => !Popup.IsOpen, 3);
    }

    [Fact]
    public void The_door_to_supplies_goes_with_their_board_though_the_line_is_cut()
    {
        ShopManager shop = Driver.Find<ShopManager>();
        // The banner is read while the line still holds, because the door must later go by the
        // clock alone: after the cut no server can tell that the board is over.
        Driver.Ask(_ => shop.RefreshDimensionSummonConfigAsync(forceRefresh: false));
        PopupCanvasManager.Instance.OpenDimensionSummonPopup(shop.GetActiveDimensionBanner());
        Driver.Run(1);
        Button supplies = Driver.Find<SuppliesDoor>().supplies;
        Assert.True(supplies.IsActive);
        Driver.Server.IsCut = true;
        _camp.Clock.Begin += TimeSpan.FromDays(14);
        Driver.StepUntil(() => !supplies.Object.IsOn, 3);
    }

    [Fact]
    public void An_offer_that_is_asked_for_while_it_still_closes_is_seen_and_then_holds_nobody()
    {
        _camp.Learn();
        _camp.ComeHome();
        Driver.Run(0.5f);
        // No time passes between closing and opening, so the popup is asked for in the middle of
        // its closing. It must hold the player only once, so that one more closing sets him free.
        Popup.Close();
        Popup.OpenPackage(First);
        Driver.Run(1);
        Assert.True(Popup.IsShowingPackage(First));
        Popup.Close();
        Driver.StepUntil(() => Whereabouts.IsFreeInCamp, 1);
    }

    [Fact]
    public void An_offer_that_is_swept_away_with_all_popups_holds_nobody()
    {
        _camp.Learn();
        _camp.ComeHome();
        _camp.Close();
        PopupCanvasManager.Instance.OpenLimitedPackage(First);
        Driver.Run(1);
        Assert.True(Popup.IsOpen);
        // The popup is closed from outside here, together with all others, and its hold on the
        // player must be let go all the same.
        Driver.Find<UIManager>().ForceCloseAll();
        Driver.Run(0.5f);
        Assert.True(Whereabouts.IsFreeInCamp);
    }

    [Fact]
    public void Without_a_line_an_offer_closes_and_says_why()
    {
        _camp.Learn();
        _camp.ComeHome();
        _camp.Close();
        // An open offer whose answer cannot come must not keep the player waiting: it closes
        // within five seconds and leaves the message.
        Driver.Server.IsCut = true;
        PopupCanvasManager.Instance.OpenLimitedPackage(First);
        Driver.StepUntil(() => !Popup.IsOpen, 5);
        Assert.Equal("Please check your connection.", Driver.Message);
    }

    [Fact]
    public void A_closed_shop_is_never_noticed()
    {
        using var closed = new OfferCamp(StoreMode.Closed);
        closed.Learn();
        // Warnings from before are removed, so that only the three arrivals count. The second of
        // them has no line, and the third shows that its return brings nothing up either.
        closed.Driver.Log.Warnings.Clear();
        for (int i = 0; i < 3; i++)
        {
            closed.Driver.Server.IsCut = i == 1;
            closed.ComeHome();
            Assert.True(Whereabouts.IsFreeInCamp);
        }
        Assert.DoesNotContain(closed.Driver.Log.Warnings, static warning =>
            warning.Contains("offers", StringComparison.Ordinal)
            || warning.Contains("store", StringComparison.Ordinal)
            || warning.Contains("shop", StringComparison.Ordinal)
        );
        Assert.Empty(Doors());
    }

    /// <summary>
    /// The steps come to a player who has seen the first offer, has read what their stones are for, and has then played
    /// a run.
    /// </summary>
    void EarnSteps()
    {
        Driver.Ask(_ => Driver.Find<ShopManager>().RefreshDimensionSummonConfigAsync(forceRefresh: true));
        _camp.Learn();
        _camp.ComeHome();
        _camp.Close();
        // The usage has to be read before the run begins: the run that follows is remembered by
        // its id, and its end then sets limitedPackageStepUpUsageRunCompleted, which the steps
        // wait for.
        LimitedPackageCampService.NotifyStepUpUsageDetailClosed(LimitedPackageCampService.ResolveAccountScopeUid());
        Driver.Find<GameManager>().OnStageClear();
        Driver.StepUntil(() => _camp.Play is { CurrentState: GameManager.GameState.InRun, onTransition: false }, 30);
        Assert.Equal(Driver.Find<SaveLoadDataManager>().ActiveRun.runId, Local.limitedPackageStepUpUsageRunId);
        _camp.Play.ActivePlayer.ForceKill();
        Driver.StepUntil(() => Local.limitedPackageStepUpUsageRunCompleted, 20);
    }

    /// <summary>The doors in the camp that lead to offers.</summary>
    static List<CampGuest> Doors() =>
        [
            .. Game.Own<CampGuestList>()
                .Present(DailyResetPolicy.NowUtcMs)
                .Where(static guest => guest.Subject == CampGuest.Kind.Offer),
        ];

    /// <summary>
    /// The default branch of the test handles ReadsAnotherList, so a new value needs a case of its
    /// own.
    /// </summary>
    public enum Meanwhile
    {
        ReadsHisResult,
        ReadsAnotherList,
        IsTaught,
    }
}
