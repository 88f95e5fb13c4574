/*
 * Plays through the pass pages, from buying points to claiming rewards, with a whole game against
 * an OwnServer. Begin starts a game on the shared disk, clock and server, and Restart replaces
 * only the game, so what was saved or paid remains. Most tests buy points or clear stages, open a
 * page, disturb the line or the disk, press a button and let the driver's time run. They then
 * compare the gems, the claimed level and the notes kept on disk. Trouble has to be set after the
 * page is open if the page itself is to load well. Settle has to come before a check that relies
 * on the server having been told.
 */
using System.Reflection;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.IAP;
using Server;
using Xunit;

/// <summary>
/// The screen of a pass, on the real server. The season has ten levels of ten points here, and a point costs a gem.
/// </summary>
public sealed class PassScreenTests : IDisposable
{
    const string Season = "pass_season_01",
        Stages = "stage_clear_main_001",
        Mine = "mine_pass_01";

    /// <summary>
    /// Outlives a restart, which is how a kept claim is found again. Tests can make it fail through
    /// Writes or CallsLeft.
    /// </summary>
    readonly ForgetfulFiles _disk = new();

    /// <summary>The first season has begun.</summary>
    readonly WallClock _wall = new(new(2026, 1, 1, 0, 0, 0, TimeSpan.Zero));
    readonly OwnServer _server;
    /// <summary>
    /// These are the very objects of the content handed to the server, so a test that changes one
    /// changes the rules the server plays by.
    /// </summary>
    readonly PassRules _season,
        _stages,
        _mine,
        _astra;

    /// <summary>
    /// How many passes there are for somebody new: not that of the mine, and none that follows another.
    /// </summary>
    readonly int _begun;
    readonly int _gemsAtFirst;
    /// <summary>
    /// Not readonly, because Restart puts a new game in its place. Controllers found earlier belong
    /// to the old one.
    /// </summary>
    GameDriver _driver;

    /// <summary>
    /// The order matters: the rules are changed before the server gets the content, Begin needs the
    /// server, and the gems can be read only once a player has signed in.
    /// </summary>
    public PassScreenTests()
    {
        Content content = SteadyContent.Read();
        _season = content.Get<PassRules>(Season);
        _season.levels = 10;
        _season.needed = 10;
        _stages = content.Get<PassRules>(Stages);
        _mine = content.Get<PassRules>(Mine);
        _astra = content.All<PassRules>().First(static pass => pass.mode == PassMode.AstraLevel);
        _begun = content
            .All<PassRules>()
            .Count(static pass => pass.after.Length == 0 && pass.mode != PassMode.HiddenMineFloor);
        _server = new(_wall, content, store: StoreMode.Trial);
        _driver = Begin();
        _gemsAtFirst = Gems;
    }

    /// <summary>
    /// Asked anew each time, so it speaks of the game that runs now, also after a restart. It is
    /// the purse itself, without rewards that are only shown so far.
    /// </summary>
    static int Gems => UserCurrencyManager.Instance.StarGem;
    static KeyValueStore Kept => Game.Of<KeyValueStore>();
    /// <summary>
    /// The note of a claim that the server hasn't settled yet. It is kept per player and pass and
    /// is gone once the claim is paid or given up.
    /// </summary>
    static string ClaimKey => $"pass_pending_claim:{AuthRuntimeContext.Uid}:{Season}";
    /// <summary>
    /// The note of a purchase without a clear answer. While it is there, another try counts as the
    /// same purchase.
    /// </summary>
    static string PurchaseKey => $"pass_addexp_pending:{AuthRuntimeContext.Uid}:{Season}";

    public void Dispose()
    {
        _driver.Dispose();
        _server.Dispose();
    }

    [Fact]
    public void Twenty_points_are_two_levels_with_rewards_and_the_third_begins_empty()
    {
        BuyPoints(20);
        PassUIBattlePassController pass = Open(Season);
        Assert.Equal(2, PassService.GetReachedPassLevel(pass.Pass));
        // 20 points use up two levels of 10 exactly, so 0 of 10 are left over, and level 3 is the
        // one being filled.
        Assert.Equal(("2", "0 / 10", "3"), (pass.reachedText.Value, pass.progressText.Value, pass.levelText.Value));
        Assert.True(IsPressable(pass));
    }

    [Fact]
    public void A_claim_before_the_pass_has_come_asks_for_nothing()
    {
        _driver.Server.IsCut = true;
        PassUIBattlePassController pass = Open(Season);
        Assert.Null(pass.Pass);
        int asked = _driver.Server.Calls.Count;
        // The task is finished at once, and the number of calls stays the same, so the press ends
        // before anything is sent.
        Assert.True(pass.claimAllButton.Press().IsCompletedSuccessfully);
        Assert.Equal(asked, _driver.Server.Calls.Count);
    }

    /// <summary>Else he looks for the fault anywhere but in his line.</summary>
    [Fact]
    public void Without_a_line_both_pages_say_so_and_ask_again()
    {
        _driver.Server.IsCut = true;
        PassEnterPopupsController list = Popups.Open<PassEnterPopupsPopupUI>().Controller;
        _driver.StepUntil(() => list.faces.Shown == ListFace.Offline, maxSeconds: 60);
        PassUIBattlePassController pass = Open(Season);
        _driver.StepUntil(() => pass.faces.Shown == ListFace.Offline, maxSeconds: 60);
        // The line comes back while the page stays open. Only the press on retry may load the
        // pass.
        _driver.Server.IsCut = false;
        _driver.Click(pass.faces.retry);
        _driver.StepUntil(() => pass.Pass is not null, maxSeconds: 5);
    }

    [Theory]
    [InlineData(LineState.Calm)]
    [InlineData(LineState.Slow)]
    [InlineData(LineState.Twice)]
    [InlineData(LineState.Lost)]
    [InlineData(LineState.Cut)]
    public void Rewards_for_points_are_the_players_at_one_tap_and_paid_once(LineState line)
    {
        BuyPoints(20);
        PassUIBattlePassController pass = Open(Season);
        // Trouble begins after the purchase and the loading of the page, so that it meets the
        // claim.
        _driver.Server.Behave(line, lost: 2);
        _driver.Click(pass.claimAllButton);
        _driver.Run(0.5f);
        // After half a second the player must already see the level as taken and the gems as his,
        // whatever the line does. The gems come from RewardSettlement, which can be ahead of the
        // purse.
        Assert.Equal(
            (2, false, GemsAfter(points: 20, levels: 2)),
            (pass.Pass.freeClaimedLevel, IsPressable(pass), RewardSettlement.GetDisplayStarGem())
        );
        // A pass that is read anew meanwhile doesn't offer them again.
        PassService.InvalidateCachesForStageProgress();
        _driver.Run(3);
        Assert.False(IsPressable(pass));
        // Matters for the cut line, where the claim has been waiting. Now it can reach the server
        // and be paid.
        _driver.Server.IsCut = false;
        AssertTwoLevelsPaidOnce();
    }

    [Fact]
    public void A_claim_that_waits_for_the_line_survives_a_restart()
    {
        BuyPoints(20);
        PassUIBattlePassController pass = Open(Season);
        _driver.Server.IsCut = true;
        _driver.Click(pass.claimAllButton);
        _driver.Run(3.5f);
        // The first request after the restart is lost as well, so the claim has to come back from
        // the disk and then survive another failure.
        Restart(static driver =>
        {
            driver.Server.Troubled = ["gamePassClaimAll"];
            driver.Server.LostRequests = 1;
        });
        // The note is still there, so the claim isn't settled, yet a freshly read pass already
        // shows level 2 as taken.
        Assert.Equal((2, "2|0"), (Read()?.freeClaimedLevel, Kept.GetText(ClaimKey)));
        AssertTwoLevelsPaidOnce();
    }

    /// <summary>The server says that nothing is left to take, so no popup shows a reward.</summary>
    [Fact]
    public void What_was_taken_on_another_device_is_not_celebrated()
    {
        BuyPoints(20);
        PassUIBattlePassController pass = Open(Season);
        // Goes straight to the backend, past PassService, so the game knows nothing of this claim
        // and its page still offers the rewards.
        _driver.Ask(ct =>
            BackendClients.Pass.ClaimAllAsync(
                new()
                {
                    passId = Season,
                    idempotencyKey = "elsewhere",
                    appVersion = Application.Version,
                },
                ct
            )
        );
        _driver.Click(pass.claimAllButton);
        _driver.Run(2);
        Assert.Equal((false, false), (Popups.Get<RewardPopup>().IsOpen, IsPressable(pass)));
        Settle();
        // The gifts are in the purse once, from the other claim. The press here added nothing.
        Assert.Equal((GemsAfter(points: 20, levels: 2), 2), (Gems, Read().freeClaimedLevel));
    }

    [Fact]
    public void The_time_of_a_pass_runs_and_nothing_is_sold_after_its_end()
    {
        PassUIBattlePassController pass = Open(Season);
        DateTimeOffset? end = PassTimes.Read(pass.Pass.endDate);
        Assert.NotNull(end);
        // Half an hour before the end, the time left changes within two seconds, and both things
        // for sale are still shown.
        GoTo(end.Value.AddMinutes(-30));
        _driver.Run(2);
        string before = pass.remainingTimeText.Value;
        _driver.Run(2);
        Assert.NotEqual(before, pass.remainingTimeText.Value);
        Assert.Equal((true, true), (pass.progressBtnRoot.Object.IsOn, pass.signSpecial.Object.IsOn));
        // The moment of the end itself already counts as over.
        GoTo(end.Value);
        _driver.Run(2);
        Assert.Equal(
            ("Ended", false, false),
            (pass.remainingTimeText.Value, pass.progressBtnRoot.Object.IsOn, pass.signSpecial.Object.IsOn)
        );
        // Asks for the purchase question along with the page, as a shortcut would. After the end
        // it must not open by that way either.
        PopupCanvasManager.Instance.OpenPassUIBattlePass(Season, openPurchaseConfirmBattlePass: true);
        _driver.Run(1);
        Assert.False(Popups.Get<PurchaseConfirmPopupBattlePassUI>().IsOpen);
    }

    /// <summary>The store would open the special side of the next season, which he hasn't seen.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(true, true)]
    [InlineData(false)]
    public void With_a_pass_ends_whatever_is_asked_about_it(bool isSpecialSide, bool isPaying = false)
    {
        PassUIBattlePassController pass = Open(Season);
        // The three cases are the question about the special side, the same with the store's
        // payment on top of it, and the question about points.
        _driver.Click(isSpecialSide ? pass.signSpecial : pass.progressBtnRoot);
        _driver.Run(1);
        PopupUI question = isSpecialSide
            ? Popups.Get<PurchaseConfirmPopupBattlePassUI>()
            : Popups.Get<PurchaseConfirmPopupPassPointUI>();
        Assert.True(question.IsOpen);
        TrialStorePopup payment = Popups.Get<TrialStorePopup>();
        // Paying is tried only for the special side, since points are bought with gems and need no
        // store.
        if (isPaying)
        {
            _driver.Click(question.Object.Get<PurchaseConfirmPopupBattlePassController>().confirmButton);
            _driver.Run(1);
            Assert.True(payment.IsOpen);
        }
        GoTo(PassTimes.Read(pass.Pass.endDate).Value);
        _driver.Run(2);
        // The payment has to go as well as the question beneath it. Where it was never opened,
        // that half holds anyway.
        Assert.Equal((false, false), (question.IsOpen, payment.IsOpen));
    }

    [Fact]
    public void After_the_last_day_of_a_season_the_list_shows_the_next()
    {
        Popups.Open<PassEnterPopupsPopupUI>();
        _driver.Run(1);
        // The list is already open and isn't opened again, so it has to notice the end by itself.
        GoTo(PassTimes.Read(Read().endDate).Value);
        _driver.Run(3);
        PassEnterPopupsController list = _driver.Find<PassEnterPopupsController>();
        // The number of rows stays the same because the next season takes the place of the old
        // one. It has all its days left, for it begins the moment the other ends.
        Assert.Equal(
            (_begun, $"{_season.seasonDays} d left"),
            (list.slotContainer.Count, _driver.RowOf<PassEnterSlot>(list.slotContainer, 0).remainingTimeText.Value)
        );
    }

    [Fact]
    public void A_reward_that_waits_is_claimed_where_it_lies()
    {
        BuyPoints(20);
        PassUIBattlePassController pass = Open(Season);
        // Rows count from 0. With 20 points, levels 1 and 2 can be claimed, and the third can't.
        Assert.Equal(
            [true, true, false],
            Enumerable
                .Range(0, 3)
                .Select(level =>
                    _driver.RowOf<PassRewardSlot>(pass.rewardContentRoot, level).normalClaim.Object.IsActive
                )
        );
        // Only the first row is pressed, yet the claim takes all that waits: both gifts are paid,
        // and level 2 is the one claimed.
        _driver.Click(_driver.RowOf<PassRewardSlot>(pass.rewardContentRoot, 0).normalClaim);
        Settle();
        Assert.Equal((GemsAfter(points: 20, levels: 2), 2), (Gems, Read().freeClaimedLevel));
        Assert.False(_driver.RowOf<PassRewardSlot>(pass.rewardContentRoot, 0).normalClaim.Object.IsActive);
    }

    /// <summary>Rewards that will never be paid for this claim must be offered again.</summary>
    [Fact]
    public void A_claim_that_was_given_up_can_be_made_again()
    {
        BuyPoints(20);
        PassUIBattlePassController pass = Open(Season);

        _driver.Server.IsCut = true;
        _driver.Click(pass.claimAllButton);
        _driver.Run(0.5f);
        // Single also checks that one tap made just one claim in the queue.
        QueueItem claim = DurableOutboundQueue
            .SnapshotForUid(AuthRuntimeContext.Uid)
            .Single(static item => item.type == QueueItemType.PassClaimAll);
        // Called directly, so the test needn't wait until the queue runs out of tries.
        ClaimPendingOverlay.OnClaimDeadLettered(claim);
        _driver.Server.IsCut = false;
        _driver.Run(1);
        // The level falls back to 0, the rewards are on offer again, and the note is gone. Were it
        // kept, the pass would go on showing them as taken.
        Assert.Equal(
            (0, true, false),
            (Read().freeClaimedLevel, PassService.HasClaimablePassReward(Read()), Kept.Has(ClaimKey))
        );
    }

    [Fact]
    public void What_neither_the_disk_nor_the_server_takes_is_not_celebrated()
    {
        BuyPoints(20);
        PassUIBattlePassController pass = Open(Season);
        // Both ways are shut: the claim can't be kept for later, and the server won't pay it now.
        // With either of them open, the player could be promised his reward.
        _disk.Writes = static () => throw new IOException("The disk is full.");
        _driver.Server.Refuse("gamePassClaimAll");
        _driver.Click(pass.claimAllButton);
        _driver.Run(3);
        _disk.Writes = null;
        // The failed writes are meant to happen here, so their errors are cleared.
        _driver.Log.Errors.Clear();
        Assert.Equal((false, true), (Popups.Get<RewardPopup>().IsOpen, IsPressable(pass)));
    }

    /// <summary>Whether the server has heard of the purchase or not: the second try carries the same key.</summary>
    [Theory]
    [InlineData(LineState.Lost)]
    [InlineData(LineState.Unheard)]
    public void Points_cost_a_gem_each_and_a_lost_word_never_costs_twice(LineState line)
    {
        PassUIBattlePassController pass = Open(Season);
        PurchaseConfirmPopupPassPointController question = Ask(pass);
        // The question offers what is missing to the next level. That is 10 points here, at one
        // gem each.
        Assert.Equal("10", question.totalPriceText.Value);
        // The pass is troubled as well, because a fresh reading could show the new points and
        // settle the matter without a second try.
        _driver.Server.Troubled = ["passAddExp", "gamePassGetDetail"];
        _driver.Server.Behave(line, lost: 2);
        _driver.Click(question.confirmButton);
        _driver.Run(33);
        // The question stays open, and the pass still shows no level, since nothing has told the
        // game how the purchase ended.
        Assert.Equal((true, 0), (question.Object.IsActive, PassService.GetReachedPassLevel(pass.Pass)));
        // The note ends with the number of points, so that the second try asks for the same
        // purchase.
        Assert.EndsWith("|10", Kept.GetText(PurchaseKey), StringComparison.Ordinal);
        _driver.Click(question.confirmButton);
        _driver.Run(2);
        AssertBoughtOnce(pass);
    }

    /// <summary>The purchase was paid before the server went into trouble, and nothing says so meanwhile.</summary>
    [Fact]
    public void Points_cost_once_when_the_server_fails_after_a_lost_answer()
    {
        PassUIBattlePassController pass = Open(Season);
        PurchaseConfirmPopupPassPointController question = Ask(pass);
        _driver.Server.Troubled = ["passAddExp", "gamePassGetDetail"];
        // The server hears the purchase and takes the gems. Only its answers are lost, for the
        // purchase and for the pass.
        _driver.Server.LostAnswers = 2;
        _driver.Click(question.confirmButton);
        _driver.Run(33);
        // Such an error doesn't say whether an earlier try was paid. Taking it for a refusal and
        // dropping the note would make the third press a new purchase.
        const string Broken = """{"ok":false,"error":{"code":"INTERNAL"}}""";
        _driver.Server.Instead = new Dictionary<string, string>
        {
            ["passAddExp"] = Broken,
            ["gamePassGetDetail"] = Broken,
        };
        _driver.Click(question.confirmButton);
        _driver.Run(5);
        _driver.Server.Instead = null;
        // The third press goes to the healthy server with the same note, so it must find the
        // purchase already paid.
        _driver.Click(question.confirmButton);
        _driver.Run(2);
        AssertBoughtOnce(pass);
    }

    /// <summary>Another purchase was answered first, so these gems are older than what the player sees.</summary>
    [Fact]
    public void A_late_answer_to_points_brings_back_no_gems_that_were_spent_meanwhile()
    {
        PurchaseConfirmPopupPassPointController question = Ask(Open(Season));
        // The server's balance is set to 7 as well, so that a sync during the test can't bring
        // another number by itself.
        _driver.Server.Instead = new Dictionary<string, string>
        {
            ["walletGetBalances"] = """{"ok":true,"data":{"entries":[{"currency":"StarGem","amount":7}]}}""",
        };
        _driver.Server.DelaySeconds = 1;
        _driver.Click(question.confirmButton);
        // The purchase is on its way, with half of its second gone, when the newer balance
        // arrives.
        _driver.Run(0.5f);
        UserCurrencyManager purse = _driver.Find<UserCurrencyManager>();
        purse.ApplyBalancesSnapshotFromServer(new() { ["StarGem"] = 7 });
        // Listening starts after the newer balance is in place, so only later changes are noted.
        List<int> shown = [];
        purse.OnStarGemChanged += shown.Add;
        _driver.Run(5);
        // No change at all is fine too. What must not appear is a number other than 7, not even
        // for a moment.
        Assert.All(shown, static gems => Assert.Equal(7, gems));
    }

    /// <summary>After a restart, nobody could ask for the purchase again without paying twice.</summary>
    [Fact]
    public void Points_that_the_disk_cannot_note_are_not_bought()
    {
        // Earlier writes have to be finished first, so that the failing disk meets only the note
        // of the purchase.
        _driver.FinishSaving();
        _disk.CallsLeft = 0;
        Assert.False(Buy());
        _disk.CallsLeft = int.MaxValue;
        _driver.Log.Errors.Clear();
        // The note comes before the call. If it can't be written, the server must not hear of the
        // purchase at all.
        Assert.Equal((false, 0), (Kept.Has(PurchaseKey), Asked()));
        // With the disk back, the same purchase goes through, so the failure has left nothing
        // behind that blocks it.
        Assert.True(Buy());
        Assert.Equal(1, Asked());

        bool Buy() => _driver.Ask(static _ => PassService.PurchasePassPointsAsync(Season, 10)).Success;
        int Asked() => _driver.Server.Calls.Count(static call => call.Function == "passAddExp");
    }

    [Fact]
    public void A_purchase_whose_answer_is_lost_is_seen_in_the_pass()
    {
        PassUIBattlePassController pass = Open(Season);
        PurchaseConfirmPopupPassPointController question = Ask(pass);
        // Only the purchase loses its answer. The pass can still be read, and its new points show
        // that the purchase went through, so the question closes without a second press.
        _driver.Server.Troubled = ["passAddExp"];
        _driver.Server.LostAnswers = 1;
        _driver.Click(question.confirmButton);
        _driver.Run(35);
        Assert.False(question.Object.IsActive);
        AssertBoughtOnce(pass);
    }

    [Fact]
    public void Without_an_answer_nobody_is_asked_to_pay_for_the_right_side()
    {
        _driver.Server.IsCut = true;
        PurchaseConfirmPopupBattlePassController question = Popups
            .Get<PurchaseConfirmPopupBattlePassUI>()
            .Object.Get<PurchaseConfirmPopupBattlePassController>();
        // Nothing is known of this pass, and it can't be read while the line is cut. The question
        // has to close by itself and say why.
        question.Open("a pass that nobody has read");
        _driver.StepUntil(() => !question.Object.IsActive, 20);
        Assert.Equal(UiLocalizationHelper.LocOrFallback("UI_Auth_RequestFailed_Info", ""), _driver.Message);
    }

    /// <summary>After the lost answer the purse is empty, and the pass looks as if nothing had been bought.</summary>
    [Fact]
    public void Whoever_paid_with_his_last_gems_asks_again_after_a_lost_answer()
    {
        // Leaves exactly the 10 gems that one level costs.
        Spend(_gemsAtFirst - 10);
        PassUIBattlePassController pass = Open(Season);
        PurchaseConfirmPopupPassPointController question = Ask(pass);
        _driver.Server.Troubled = ["passAddExp", "gamePassGetDetail"];
        _driver.Server.LostAnswers = 2;
        _driver.Click(question.confirmButton);
        _driver.StepUntil(() => _driver.Message == Game.Of<Texts>().Get(Refusals.Unanswered), maxSeconds: 40);
        // The server has taken the gems, and the purse knows it, while the pass still shows level
        // 0.
        Assert.Equal((0, 0), (Gems, PassService.GetReachedPassLevel(pass.Pass)));
        // With an empty purse, a new purchase would lead to the shop. This one has a note, so it
        // must be sent again instead.
        _driver.Click(question.confirmButton);
        _driver.Run(2);
        Assert.Equal((0, 1, false), (Gems, PassService.GetReachedPassLevel(pass.Pass), question.Object.IsActive));
    }

    [Fact]
    public void Whoever_has_too_few_gems_is_led_to_where_they_are_sold()
    {
        BuyPoints(5);
        // The 5 points have cost 5 gems, so 9 - 5 = 4 are left. The next level lacks 5 points and
        // costs 5 gems, which is one too many.
        Spend(_gemsAtFirst - 9);
        PurchaseConfirmPopupPassPointController question = Ask(Open(Season));
        _driver.Click(question.confirmButton);
        _driver.Run(0.5f);
        Assert.Equal(
            ("5", true, ShopTab.Currency),
            (question.totalPriceText.Value, Popups.Get<ShopUI>().IsOpen, Popups.Get<ShopUI>().CurrentTab)
        );
    }

    [Fact]
    public void The_right_side_opens_also_when_its_question_was_closed_long_ago()
    {
        BuyPoints(20);
        // The right side's gifts for the two levels that are reached. The question adds them up in
        // one row.
        int special = 2 * _season.right.count;
        PassUIBattlePassController pass = Open(Season);
        _driver.Click(pass.signSpecial);
        _driver.Run(1);
        PurchaseConfirmPopupBattlePassController question = _driver.Find<PurchaseConfirmPopupBattlePassController>();
        Assert.Equal(
            (true, $"x{special}"),
            (
                question.confirmButton.isPressable,
                _driver.RowOf<PassRewardItemSlot>(question.rewardContentRoot, 0).amountText.Value
            )
        );
        _driver.Click(question.confirmButton);
        _driver.Run(1);
        // The question is closed while the store still waits for the payment, so opening the right
        // side must not depend on it.
        question.Object.Get<PurchaseConfirmPopupBattlePassUI>().Close();
        _driver.Click(_driver.Find<TrialStorePopup>().pay);
        _driver.StepUntil(() => pass.Pass is { premiumPurchased: true }, 10);
        _driver.Run(1);
        _driver.Click(pass.claimAllButton);
        _driver.Run(1);
        Settle();
        // One claim brings the gifts of both sides. The right side was paid for in the store, so
        // it costs no gems here.
        Assert.Equal(GemsAfter(points: 20, levels: 2) + special, Gems);
    }

    /// <summary>Such a claim waits for the server, which has to hear of the cleared stages first.</summary>
    [Fact]
    public void Rewards_for_stages_are_shown_once_the_server_has_paid()
    {
        ClearTwoStages();
        PassUIBattlePassController pass = Open(Stages);
        _driver.Click(pass.claimAllButton);
        _driver.Run(1.5f);
        // Gems and level are checked from the purse and the pass, so the popup below stands for a
        // reward that has really been paid.
        AssertStagesPaid(pass);
        Assert.True(_driver.Game.Scenes.Find<RewardPopup>() is { IsOpen: true });
    }

    [Fact]
    public void Rewards_for_stages_are_seen_also_when_the_answer_is_lost()
    {
        ClearTwoStages();
        PassUIBattlePassController pass = Open(Stages);
        _driver.Server.Troubled = ["gamePassClaimAll"];
        _driver.Server.LostAnswers = 1;
        _driver.Click(pass.claimAllButton);
        _driver.Run(17);
        AssertStagesPaid(pass);
        // The lost answer must not be told as a failure, for the server has paid, and the game
        // finds that out.
        Assert.Equal((true, ""), (Popups.Get<RewardPopup>().IsOpen, _driver.Message));
    }

    [Fact]
    public void Rewards_for_stages_that_are_refused_can_be_claimed_again()
    {
        ClearTwoStages();
        PassUIBattlePassController pass = Open(Stages);
        _driver.Server.Refuse("gamePassClaimAll");
        _driver.Click(pass.claimAllButton);
        _driver.Run(1.5f);
        // Nothing was paid, so the level must be back at 0 and the button ready for another try.
        Assert.Equal((_gemsAtFirst, 0, true), (Gems, pass.Pass.freeClaimedLevel, IsPressable(pass)));
        Assert.Equal(Game.Of<Texts>().Get(Refusals.Unclaimed), _driver.Message);
    }

    /// <summary>Else the game would offer rewards that the server refuses.</summary>
    [Fact]
    public void A_pass_that_begins_later_has_its_first_level_when_the_server_pays_it()
    {
        (_mine.start, _mine.needed) = (200, 20);
        _driver.Ask(_ => _server.MarkDeveloper(AuthRuntimeContext.Uid));
        // The steps add up to 200, 219 and 220 floors. The pass counts from 200 and needs 20 for a
        // level, so 19 floors are still too few and the last one makes level 1.
        foreach ((int floors, int levels) in ((int, int)[])[(200, 0), (19, 0), (1, 1)])
        {
            Assert.True(_driver.Ask(_ => HiddenMineLocalState.TryAdvanceFloorAsync(floors, "tryout")));
            int reached = PassService.GetReachedPassLevel(
                _driver.Ask(static _ => PassService.GetBattlePassDetailAsync(Mine, forceRefresh: true))
            );
            // What the server pays must match what the game has just reckoned. Both keep the rule
            // on their own, and a change to one alone fails here.
            int paid = _driver.Ask(static _ => PassService.ClaimAllBattlePassRewardsAsync(Mine)).ClaimedCount;
            Assert.Equal((levels, levels), (reached, paid));
        }
    }

    [Fact]
    public void A_single_level_is_paid_once()
    {
        BuyPoints(10);
        int gift = _season.GiftAt(1, isRight: false).count;
        // Level 0 is no level and gives nothing, level 1 gives its gift, and asking for it again
        // gives nothing more. A claim without success becomes null.
        Assert.Equal(
            [null, $"{gift}", null],
            new[] { 0, 1, 1 }.Select(level =>
                _driver.Ask(_ => PassService.ClaimBattlePassRewardAsync(Season, level))
                    is { Success: true, Rewards: { } rewards }
                    ? $"{rewards["stargem"]}"
                    : null
            )
        );
        // Three claims make only two calls: level 0 is turned away before the server is asked,
        // while the second claim of level 1 is sent and refused there.
        Assert.Equal(
            (2, _gemsAtFirst - 10 + gift),
            (_driver.Server.Calls.Count(static call => call.Function == "gamePassClaimReward"), Gems)
        );
    }

    [Fact]
    public void The_list_leads_to_each_pass_and_a_dot_tells_of_a_reward()
    {
        ClearTwoStages();
        Popups.Open<PassEnterPopupsPopupUI>();
        _driver.Run(1);
        PassEnterPopupsController list = _driver.Find<PassEnterPopupsController>();
        Assert.Equal(_begun, list.slotContainer.Count);
        PassEnterSlot first = _driver.RowOf<PassEnterSlot>(list.slotContainer, 0);
        Assert.Equal("0/10", first.progressText.Value);
        PassEnterSlot[] rows =
        [
            .. Enumerable
                .Range(0, list.slotContainer.Count)
                .Select(row => _driver.RowOf<PassEnterSlot>(list.slotContainer, row)),
        ];
        // Exactly one row may have the dot. It is that of the stages, since nothing else has a
        // reward waiting.
        PassEnterSlot stages = Assert.Single(rows, static row => row.rewardPin.Object.IsOn);
        Assert.Equal($"2/{_stages.levels}", stages.progressText.Value);
        _driver.Click(first);
        _driver.Run(1);
        PassUIBattlePassController pass = _driver.Find<PassUIBattlePassController>();
        Assert.Equal(Season, pass.Pass?.passId);
        _driver.Click(pass.Object.Get<PassUIBattlePassPopupUI>().closeButton);
        _driver.Run(1);
        // The list is also saved, so that it can be known before the server has answered. It must
        // hold the same passes in the same order.
        List<BattlePassListEntrySave> saved = SaveLoadDataManager.Instance.Server.battlePassList;
        Assert.Equal((_begun, Season), (saved.Count, saved[0].passId));
        Assert.All(saved, static known => Assert.NotEmpty(known.thumbnailKey));
        Assert.True(PassService.TryGetCachedBattlePassList(out List<PassService.BattlePassListEntry>? shown));
        // The fields are copied by their names.
        foreach (FieldInfo field in typeof(BattlePassListEntrySave).GetFields())
            Assert.Equal(
                typeof(PassService.BattlePassListEntry).GetField(field.Name)?.GetValue(shown[0]),
                field.GetValue(saved[0])
            );
    }

    [Fact]
    public void A_finished_pass_stands_at_its_last_level_in_the_list()
    {
        // One level with one step makes the pass short enough to finish with a few upgrades.
        _astra.levels = _astra.needed = 1;
        _driver.Ask(_ => _server.MarkDeveloper(AuthRuntimeContext.Uid));
        Assert.True(
            _driver.Ask(static _ => ItemManager.GrantRewardAsync(ItemIDType.StarSeed, 1000, "tryout", "seeds"))
        );
        foreach (AstraStatType stat in Enum.GetValues<AstraStatType>())
            Assert.True(_driver.Ask(_ => _driver.Find<AstraManager>().TryUpgradeStatAsync(stat)));
        // The server has to hear of the upgrades before the list asks it how far the pass is.
        _driver.TellAll();
        Popups.Open<PassEnterPopupsPopupUI>();
        _driver.Run(1);
        Rows list = _driver.Find<PassEnterPopupsController>().slotContainer;
        Assert.Contains(
            "1/1",
            Enumerable.Range(0, list.Count).Select(row => _driver.RowOf<PassEnterSlot>(list, row).progressText.Value)
        );
    }

    /// <summary>
    /// Settles first, because the claim may still be waiting. Then the purse itself must hold the
    /// gifts once, and the note must be gone.
    /// </summary>
    void AssertTwoLevelsPaidOnce()
    {
        Settle();
        Assert.Equal(
            (GemsAfter(points: 20, levels: 2), 2, ""),
            (Gems, Read().freeClaimedLevel, Kept.GetText(ClaimKey))
        );
    }

    /// <summary>Ten points were bought and paid. The next ten are another purchase.</summary>
    void AssertBoughtOnce(PassUIBattlePassController pass)
    {
        // Having no note left is part of the check: with an old one, the purchase below would
        // count as the first and cost nothing.
        Assert.Equal(
            (_gemsAtFirst - 10, 1, false),
            (Gems, PassService.GetReachedPassLevel(pass.Pass), Kept.Has(PurchaseKey))
        );
        // The level that was reached has opened the popup of gifts, which has to go before the
        // page can be used. Without that popup, this step fails.
        CloseGifts();
        _driver.Click(Ask(pass).confirmButton);
        _driver.Run(2);
        Assert.Equal((_gemsAtFirst - 20, 2), (Gems, PassService.GetReachedPassLevel(pass.Pass)));
    }

    void ClearTwoStages()
    {
        _driver.Ask(_ => _server.MarkDeveloper(AuthRuntimeContext.Uid));
        // Stages are counted from 0, so a highest stage of 1 means two cleared ones. This is set
        // on the server only, and the refresh below brings it into the game.
        _driver.Ask(static ct => BackendClients.Save.SetHighestNormalStageClearedForDevCheatAsync(1, ct));
        _driver.Ask(static _ => CampaignProgressService.RefreshAsync());
    }

    void AssertStagesPaid(PassUIBattlePassController pass) =>
        Assert.Equal(
            (_gemsAtFirst + 2 * _stages.left.count, 2, false),
            (Gems, pass.Pass.freeClaimedLevel, IsPressable(pass))
        );

    /// <summary>
    /// Clock and server must know the new game before it signs in. The given action runs before
    /// that too, so trouble set there already meets the first calls.
    /// </summary>
    GameDriver Begin(Action<GameDriver>? prepare = null)
    {
        GameDriver driver = GameDriver.Start(
            "ground",
            files: _disk,
            language: "en",
            server: new LastingServer(_server),
            wallClock: _wall
        );
        _wall.Game = _server.Game = driver.Game;
        prepare?.Invoke(driver);
        driver.SignInWithPurse();
        driver.Ask(static _ => IAPManager.Instance.TryOpenStoreAsync());
        return driver;
    }

    void Restart(Action<GameDriver> prepare)
    {
        // What is still being saved has to reach the disk, or the next game wouldn't find it.
        _driver.FinishSaving();
        // The clock counts from Begin along with the running game. The new game starts from zero,
        // so Begin moves up to now, or the time would jump back.
        _wall.Begin = _wall.GetUtcNow();
        _driver.Dispose();
        _driver = Begin(prepare);
    }

    /// <summary>The player's gems once these points are paid and the free gifts of the first levels taken.</summary>
    int GemsAfter(int points, int levels) =>
        _gemsAtFirst - points + Enumerable.Range(1, levels).Sum(level => _season.GiftAt(level, isRight: false).count);

    void GoTo(DateTimeOffset time)
    {
        // Moves the start of the clock by what is missing, so that now becomes the wanted time
        // while the game's own time runs on unchanged.
        _wall.Begin += time - _wall.GetUtcNow();
        _driver.Ask(static _ => UserCurrencyManager.Instance.SyncBalancesAsync(silent: true));
    }

    void BuyPoints(int points)
    {
        // Buys past the popup, for tests that only need the points. The sync after it makes Gems
        // the server's number.
        Assert.True(_driver.Ask(_ => PassService.PurchasePassPointsAsync(Season, points)).Success);
        _driver.Ask(_ => _driver.Find<UserCurrencyManager>().SyncBalancesAsync(silent: true));
    }

    PassUIBattlePassController Open(string pass)
    {
        // Opens the page and gives it a second to load. With the line cut, the controller is
        // returned all the same, and its Pass is null.
        PopupCanvasManager.Instance.OpenPassUIBattlePass(pass, openPurchaseConfirmBattlePass: false);
        _driver.Run(1);
        return _driver.Find<PassUIBattlePassController>();
    }

    void Spend(int gems)
    {
        // The gems go without the game being told, so the sync has to follow before the purse is
        // right.
        _driver.SpendElsewhere(gems);
        _driver.Ask(_ => _driver.Find<UserCurrencyManager>().SyncBalancesAsync(silent: true));
    }

    /// <summary>
    /// Opens the question about points from the page and lets it appear. The page must be open and
    /// the pass still running, since the button is hidden after the end.
    /// </summary>
    PurchaseConfirmPopupPassPointController Ask(PassUIBattlePassController pass)
    {
        _driver.Click(pass.progressBtnRoot);
        _driver.Run(0.6f);
        return _driver.Find<PurchaseConfirmPopupPassPointController>();
    }

    void CloseGifts()
    {
        _driver.Click(_driver.Find<RewardPopup>().confirmButton);
        _driver.Run(1);
    }

    void Settle()
    {
        // Tells the server what still waits, then leaves time for the answers to be worked in.
        _driver.TellAll();
        _driver.Run(2);
    }

    /// <summary>
    /// Asks the server afresh, but the pass still includes claims that wait to be sent. Its claimed
    /// level alone is therefore no proof of payment, and tests check the gems as well.
    /// </summary>
    PassService.BattlePassDetail? Read() =>
        _driver.Ask(static _ => PassService.GetBattlePassDetailAsync(Season, forceRefresh: true));

    static bool IsPressable(PassUIBattlePassController pass) => pass.claimAllButton.Object.Get<Button>().isPressable;
}
