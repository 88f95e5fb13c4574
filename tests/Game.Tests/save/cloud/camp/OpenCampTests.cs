/*
 * Plays two games of one player side by side, or one game whose server answers are made up, and
 * checks what an open camp takes over from elsewhere. A test typically acts on one device, uploads
 * with SendCopy, switches with Play, and then lets the player rest and return with ComeBack. The
 * camp answers by updating in place, with a message, or by setting RestartScene, after which GoTo
 * or a new start loads the newer save. Save, Run and Popups speak for the game entered last, so
 * Play has to come before any of them is read for the other device. Counts of server calls show
 * whether the camp asked at all.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.Boot;
using Xunit;

/// <summary>Two games run at the same time, and changes on one device come to the open camp of the other.</summary>
public sealed class OpenCampTests : TwoDevices
{
    /// <summary>What a start asks the server for, and a player who comes back to an open camp doesn't need.</summary>
    const string OnlyAtStart = """
        # About the account and this device.
        identitySignInGuest gameAuthBootstrapUser accountStatusGet opsGetMyProfile opsGetTermsConfig authAcceptTerms
        accountRewardTimeZoneGet mailUpdateAudience
        # The same for everybody.
        startup-gate-prod.json gachaGetDimensionSummonConfig gameIapGetPackageCatalog storeGetProducts
        gameBorderBlockadeGetActiveEvents
        # The game tells or claims something that was done here.
        equipmentValidateEquippedLoadout gameAchievementReportProgress gameMembershipEnsureDailyMail
        runClaimClassicCheckpointCompensation gameRunClaimNormalStageFirstClearCompensation storeGetOrders
        iapSyncLimitedPackageOffers
        # Asked again when its screen opens.
        dailyGetOverview questGetDailyStatus eventShellGetStatus gameGenericEventGetActiveEvents heroDictionaryGetState
        # Comes with the other device's save, with which the game begins anew.
        blessGetUnlocks
        # The dot on the mailbox. At worst he opens it for nothing.
        startupGetBadgeSummary
        """;

    /// <summary>How a device learns that the player is there again.</summary>
    public enum Sign
    {
        /// <summary>
        /// The window loses focus for the rest and gets it back, so 5 seconds away are enough where
        /// the other signs need 25.
        /// </summary>
        Window,
        Key,
        Mouse,
        /// <summary>
        /// Unlike a mere move of the mouse, this lands on something in the camp, so it must both
        /// wake the game and still open what was clicked.
        /// </summary>
        Click,
    }

    /// <summary>
    /// The laptop has begun with the save from before Hazel gave it to him, and has sent none of its own.
    /// </summary>
    [Fact]
    public void A_gift_that_an_open_camp_hears_of_late_counts_in_one_run()
    {
        // Home goes into a run and out of it again before the first copy is sent.
        Enter();
        Run.Waking.Come(hasFallen: false);
        Driver.WaitForPlay();
        // This copy goes up before the purchase below, so the laptop will start from a save
        // without the upgrade. 35 seconds are more than the 31 that SendCopy waits.
        Save.Copies.Want();
        Driver.Run(35);
        // The flag is up just for the length of this call and nobody waits for its result, so
        // whatever depends on the flag has to read it before the call returns.
        Save.Server.deathTutorialStarted = true;
        KarmaManager.Instance.TryBuyStatUpgradeAsync(KarmaShopStatType.Hp);
        Save.Server.deathTutorialStarted = false;
        GameDriver atHome = Driver;
        Begin(Laptop);
        // The purchase exists at home alone so far. Were this already 1, the laptop would have
        // nothing left to hear of late.
        Assert.Equal(0, Save.ActiveRun.inventory.karmaShopPermHp);
        // Closing the game at home lets its purchase out, and the laptop then has to begin anew
        // with it: 0 becomes 1.
        Follow(atHome);
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermHp);
        // The laptop has told of it, and its camp has changed a little since then, when he uses it up at home.
        SendCopy();
        // This comes after SendCopy, so the laptop holds a change of its own that the server lacks
        // when home's newer save arrives.
        Save.MarkCampCurseRevealShown();
        GameDriver onLaptop = Driver;
        Begin(Home);
        atHome = Driver;
        Assert.Equal(1, Save.ActiveRun.inventory.karmaShopPermHp);
        // Home goes from 1 back to 0. A merge that kept the larger number would bring the used
        // gift back on the laptop, which the last assertion rules out.
        KarmaManager.Instance.ClearSessionPermanents();
        Save.Local.runCount++;
        // Follow takes the current Driver for the game to go on with, so the laptop has to be
        // entered before the call.
        Play(onLaptop);
        Follow(atHome);
        Assert.Equal(0, Save.ActiveRun.inventory.karmaShopPermHp);

        // Unlike GoTo, this leaves the game that is on now open. GoTo comes in only if the new
        // game wants to begin anew, and by then Driver is the new game, so that is the one it
        // closes.
        void Begin(ForgetfulFiles disk)
        {
            Driver = Start(disk);
            Driver.Run(3);
            if (Driver.Game.Application.RestartScene is not null)
                GoTo(disk);
        }

        // Goes on with the laptop once the other game is closed.
        void Follow(GameDriver other)
        {
            // Play overwrites Driver, so the game to return to is kept first.
            GameDriver here = Driver;
            // The other game is entered before it is closed, so that its own state is the current
            // one while it shuts down.
            Play(other);
            Devices.Close(other);
            Play(here);
            ComeBack();
            // GoTo would close the game in any case. Waiting for RestartScene first proves that
            // the open camp noticed the news by itself.
            Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 10);
            GoTo(Laptop);
        }
    }

    /// <summary>
    /// The two games are on all the time, as on a desk with two devices, and neither window goes to the background.
    /// </summary>
    [Theory]
    [InlineData(Sign.Window)]
    [InlineData(Sign.Key)]
    [InlineData(Sign.Mouse)]
    [InlineData(Sign.Click)]
    public void Whoever_comes_back_to_an_open_camp_finds_what_he_has_done_elsewhere(Sign with)
    {
        // Fetches the balance before the laptop spends anything, so that home really holds the old
        // 300 and has something to correct.
        Driver.Ask(static _ => UserCurrencyManager.Instance.SyncBalancesAsync(silent: true));
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GameDriver onLaptop = Driver;
        // 300 less 7 leaves the 293 that home must show in the end.
        Driver.SpendElsewhere(7);
        Assert.NotNull(Driver.Ask(static _ => GachaManager.Instance.RequestFreeGacha()));
        string ring = Save.Server.equipment.Single().instanceId;
        Play(atHome);
        // Home still has the old state here. Without this check the test would also pass if the
        // news had come before he returned.
        Assert.Equal((300, 0), (Save.Server.starGem, Save.Server.equipment.Count));
        ComeBack(with);
        AwaitWords("save.followed", 5);
        // Gems and ring have arrived, but neither inventory is marked as holding something new: he
        // has already seen the ring on the laptop.
        Assert.Equal(
            (293, ring, false, false),
            (
                Save.Server.starGem,
                Save.Server.equipment.Single().instanceId,
                Save.HasPendingCollectionInventoryPin(),
                Save.HasPendingEquipmentInventoryPin()
            )
        );
        // The click that woke the camp must not be swallowed by the update, so what it was aimed
        // at opens as well.
        if (with == Sign.Click)
            Driver.StepUntil(static () => UIManager.Instance.CurrentOpenPopup is SatietyChargePopupUI, 6);
        // Driver is the game at home by now, so the laptop's game is ended by its own name.
        Devices.Stop(onLaptop);
    }

    /// <summary>Whatever a start asks the server for and this doesn't would stay as it was in an open camp.</summary>
    [Fact]
    public void Whoever_comes_back_to_an_open_camp_finds_all_that_a_start_asks_for()
    {
        // The game from the constructor did not come through the boot scene. A start from there is
        // needed to see the calls of title, terms and camp together.
        Devices.Close(Driver);
        Driver = Devices.Start(Home, StartScene.Boot);
        Driver.StepUntil(() => Driver.Game.Scenes.Find<TitleTermsPopupController>() is not null, 10);
        Driver.Run(1);
        Driver.Click(Driver.Find<TitleTermsPopupController>().agreeAllAndStartButton);
        Driver.StepUntil(static () => Whereabouts.IsInCamp, 20);
        // Leaves time for calls that a start makes only after the camp stands; they belong to the
        // start as well.
        Driver.Run(10);
        // A copy, because the server's list goes on growing. Its length marks where the start ends
        // and the return begins.
        ServerCall[] atStart = [.. Driver.Server.Calls];
        ComeBack();
        Driver.Run(5);
        // Known is what the list above excuses plus what was called after the start. The raw
        // string loses its indentation, so a heading has its # in first place and is dropped,
        // while the other lines are split into names.
        IEnumerable<string> known = OnlyAtStart
            .Split('\n')
            .Where(static line => !line.StartsWith('#'))
            .SelectMany(static line => line.Split(' '))
            .Concat(Driver.Server.Calls.Skip(atStart.Length).Select(static call => call.Function));
        // Except also removes duplicates: a function that the start called three times, and that
        // is neither listed nor called again, is named once in the message.
        string[] old = [.. atStart.Select(static call => call.Function).Except(known)];
        Assert.True(
            old.Length == 0,
            "An open camp keeps yesterday's answer to these. Read them in CampFollower, too, or write them into the "
                + $"list above with the reason: {string.Join(' ', old)}"
        );
    }

    [Fact]
    public void A_slot_that_was_raised_elsewhere_counts_in_an_open_camp()
    {
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GameDriver onLaptop = Driver;
        // The server believes in grindstones only when he was in a run.
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        // Three steps in fixed order: the spending for a run, the find of grindstones, and then
        // the upgrade, which the server has to accept on the strength of the first two.
        Assert.True(purse.TrySpendSatietyLocalFirstForRun(10, (int)PlayerType.Warrior, "run", false, 1, 1));
        Assert.True(purse.TryModifyCurrencyLocalFirst("Grindstone", 20, "found", null));
        Assert.True(
            Driver.Ask(static _ => EquipmentManager.Instance.TryUpgradeEquipmentSlotServerAsync(EquipmentType.Ring, 1))
        );
        Play(atHome);
        ComeBack();
        // Home did nothing for this level itself, so reaching 1 within 5 seconds shows that it was
        // read from the server. The wait is the check.
        Driver.StepUntil(static () => EquipmentManager.Instance.GetEquipmentSlotLevel(EquipmentType.Ring) == 1, 5);
        Devices.Stop(onLaptop);
    }

    /// <summary>The next prize costs more than the last, so an old board promises a price that nobody takes.</summary>
    [Fact]
    public void Prizes_that_were_drawn_elsewhere_are_gone_from_the_boards_of_an_open_camp()
    {
        ShopManager shop = ShopManager.Instance;
        // The shop is set up first because the made-up answer below has to name a banner that this
        // shop really shows.
        Driver.Ask(_ => shop.Initialize());
        string? board = shop.GetActiveDimensionBanner()?.Id;
        // No second device is needed: the answer to this one function is replaced, as if prizes 0
        // and 1 had been drawn elsewhere. With three dollar signs, three braces insert the name
        // and the single braces of the JSON stay as they are.
        Driver.Server.Instead = new Dictionary<string, string>
        {
            ["gachaGetDimensionSummonProgress"] =
                $$$"""{"ok":true,"data":{"ok":true,"entries":[{"bannerId":"{{{board}}}","drawnIndices":[0,1]}]}}""",
        };
        ComeBack();
        // Two entries in drawnIndices make a count of 2.
        Driver.StepUntil(() => shop.GetDrawnCount(board) == 2, 5);
    }

    [Fact]
    public void Without_news_there_is_no_message_and_during_a_run_the_server_is_not_asked()
    {
        // The first return takes in whatever is still outstanding, so that the second one, which
        // is measured, has no news to tell.
        ComeBack(Sign.Key);
        Driver.Run(5);
        int told = PopupCanvasManager.Instance.systemMessageUI.ShowGeneration;
        int before = Asked("profileGetMine");
        ComeBack(Sign.Key);
        Driver.Run(5);
        // An unchanged ShowGeneration alone would also fit a camp that never asked. The risen
        // count of profile calls shows that it asked and found nothing.
        Assert.Equal(
            (told, true),
            (PopupCanvasManager.Instance.systemMessageUI.ShowGeneration, Asked("profileGetMine") > before)
        );
        Enter();
        // Counted after entering the run, so that calls from the camp or on the way in do not
        // matter. Afterwards the same rest and key press must add none.
        int atGate = Asked("profileGetMine");
        ComeBack(Sign.Key);
        Driver.Run(3);
        Assert.Equal(atGate, Asked("profileGetMine"));
    }

    /// <summary>Her first lesson takes back that he has fallen, but the server still knows it.</summary>
    [Fact]
    public void Whoever_has_heard_Hazel_out_comes_back_to_the_same_camp()
    {
        // Records the defeat and leaves 5 seconds for the server to learn of it, so that it knows
        // more than the save will say once the next lesson has been heard.
        Run.LessonRecords.Finish(TaughtLesson.Defeat);
        Driver.Run(5);
        Assert.True(
            TutorialManager.Instance.StartTutorialSequence(
                TutorialStepType.KarmaShopReturn,
                Run.ActivePlayer.Object,
                forceStart: true
            )
        );
        NewPlayer.Listen(Driver, TutorialStepType.KarmaShopReturn);
        Driver.Run(5);
        ComeBack(Sign.Window);
        Driver.Run(10);
        // The difference between server and save must not be taken for progress from elsewhere, or
        // the camp would begin anew on every return.
        Assert.Equal((true, null), (Save.Server.deathTutorialDone, Driver.Game.Application.RestartScene));
    }

    [Fact]
    public async Task What_he_buys_or_wins_while_the_camp_is_brought_up_to_date_is_no_news_from_elsewhere()
    {
        Driver.Ask(static _ => UserCurrencyManager.Instance.SyncBalancesAsync(silent: true));
        Driver.Run(3);
        int told = PopupCanvasManager.Instance.systemMessageUI.ShowGeneration;
        // Keeps the answers of the refresh on their way for 2 seconds, which is the gap in which
        // he spends and wins something.
        Driver.Server.DelaySeconds = 2;
        int before = Asked("walletGetBalances");
        ComeBack(Sign.Key);
        // He must act after the balance was asked for and before the answer is here: that answer
        // still says 300.
        Driver.StepUntil(() => Asked("walletGetBalances") > before, 10);
        Driver.Server.DelaySeconds = 0;
        Task<bool> spent = UserCurrencyManager.Instance.RequestSpendStarGemAsync(7, "spent");
        // Stands for something won here during the refresh. It must outlast the comparison with
        // the server's state.
        Save.MarkPendingCollectionInventoryPin();
        Driver.Run(10);
        // Checked before the await below, since nothing steps the game during an await and an
        // unfinished task would hang the test.
        Assert.True(spent.IsCompleted);
        // 300 less 7 is 293, so the old answer did not overwrite his purchase. No message came up,
        // and his own mark is still there.
        Assert.Equal(
            (true, 293, told, true),
            (
                await spent,
                Save.Server.starGem,
                PopupCanvasManager.Instance.systemMessageUI.ShowGeneration,
                Save.HasPendingCollectionInventoryPin()
            )
        );
    }

    [Fact]
    public void Whoever_leaves_for_a_run_before_all_is_read_finds_no_false_mark_on_his_bag()
    {
        Driver.Run(3);
        // With 4 seconds for an answer and 5 until he leaves, whatever is asked after the first
        // answer is still open when the run begins.
        Driver.Server.DelaySeconds = 4;
        ComeBack(Sign.Key);
        Driver.Run(5);
        Enter();
        // Long enough for the late answers to arrive during the run, where they must not mark
        // anything as new.
        Driver.Run(30);
        Assert.False(Save.HasPendingCollectionInventoryPin());
    }

    /// <summary>The server first hears of what he has bought, and by then he is gone.</summary>
    [Fact]
    public void Whoever_is_off_to_a_run_at_once_finds_the_next_camp_up_to_date()
    {
        // The rest and the key press of ComeBack are written out here, because the purchase has to
        // enter the queue between them.
        Driver.Run(25);
        Driver.Server.DelaySeconds = 4;
        // Something waits to be sent when he returns, so it goes to the server first, and at 4
        // seconds an answer he is in the run before the reading is done.
        DurableOutboundQueue.Enqueue(
            new()
            {
                uid = AuthRuntimeContext.Uid,
                type = QueueItemType.WalletMutateCurrency,
                idempotencyKey = "bought",
                payloadJson = """{"currency":"StarGem","delta":-1,"reason":"bought"}""",
            }
        );
        Driver.Press(Key.LeftShift);
        Enter();
        Driver.Run(10);
        Driver.Server.DelaySeconds = 0;
        Driver.Press(Key.LeftShift);
        Run.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
        Driver.WaitForPlay();
        Driver.Run(12);
        // By now the camp has had 12 seconds to make up for the refresh that was cut short, so the
        // count starts after that.
        int before = Asked();
        Driver.Press(Key.LeftShift);
        Driver.Run(3);
        // One more question for the save and no more: none would mean that the interrupted refresh
        // still stands in the way, two that it is done over again.
        Assert.Equal(before + 1, Asked());
    }

    [Fact]
    public void A_late_answer_does_not_end_the_wait_for_a_newer_one()
    {
        Driver.Run(3);
        GameCloudSaveAdapter pulls = GameCloudSaveAdapter.Instance;
        // The first pull is answered after 2 seconds and the second, begun a second later, after
        // 3. If the first answer ended the wait, IsPullCompleted would be true at 2 seconds with
        // the newer task unfinished.
        Driver.Server.DelaySeconds = 2;
        pulls.PullAgain();
        Driver.Run(1);
        Task newer = pulls.PullAtBootAsync(AuthRuntimeContext.Uid, isNewAccount: false, preferCloudEvenIfNoRun: false);
        Driver.StepUntil(() => pulls.IsPullCompleted, 10);
        Assert.True(newer.IsCompleted);
    }

    /// <summary>The server refuses the last copy from here meanwhile, so the other one is fetched again.</summary>
    [Fact]
    public void A_camp_that_was_about_to_begin_anew_still_does_when_the_save_is_fetched_again()
    {
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GameDriver onLaptop = Driver;
        // Makes the laptop's save differ from the one at home, so that home has a reason to begin
        // anew.
        Save.Local.runCount = 5;
        SendCopy();
        Play(atHome);
        ComeBack();
        // Stops in the moment when the camp has decided to begin anew but has not set RestartScene
        // yet. The second fetch has to fall in between.
        Driver.StepUntil(static () => Run.onTransition, 5);
        GameCloudSaveAdapter.Instance.PullAgain();
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 5);
        GoTo(Home);
        // The 5 was set on the laptop, so the restart did bring the other save.
        Assert.Equal(5, Save.Local.runCount);
        Devices.Stop(onLaptop);
    }

    /// <summary>What he has done elsewhere waits until he has chosen, and the gate is still opening then.</summary>
    [Fact]
    public void Whoever_has_paid_for_a_run_comes_into_it_before_his_camp_begins_anew()
    {
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GameDriver onLaptop = Driver;
        Save.Local.runCount = 5;
        SendCopy();
        Play(atHome);
        // The choice is opened before he rests, so that the news meets an open popup and has to
        // wait for it.
        Driver.Find<StairGate>().OpenEntry(Run.ActivePlayer);
        ComeBack();
        Driver.StepUntil(static () => GameCloudSaveAdapter.Instance.IsKeptWaiting, 5);
        // Closes the popup that held the restart back. The way into the run now competes with it
        // and has to win.
        Driver.Click(Popups.Get<DungeonEnterPopupUI>().enterButton);
        Driver.StepUntil(static () => Whereabouts.IsInRun, 15);
        Devices.Stop(onLaptop);
    }

    /// <summary>What he has done elsewhere waits for him to close the board, but the gift comes after that.</summary>
    [Fact]
    public void Whoever_takes_his_gift_and_reads_the_news_has_time_for_both_before_his_camp_begins_anew()
    {
        GameDriver atHome = Driver;
        Driver = Start(Laptop, tellsNews: true);
        GameDriver onLaptop = Driver;
        // Fetched while the laptop's game is the current one, because it is the laptop's popups
        // that are used further down.
        DailyGiftPopup gifts = Popups.Get<DailyGiftPopup>();
        RewardPopup reward = Popups.Get<RewardPopup>();
        // The news of the start would lie over the gifts, so it is closed before they are opened.
        Driver.StepUntil(static () => Popups.Get<NoticePopupUI>().IsOpen, 20);
        Popups.Get<NoticePopupUI>().Close();
        Driver.WaitForPlay();
        Driver.Ask(_ => gifts.Controller.OpenForReview());
        Play(atHome);
        Save.Local.runCount = 5;
        SendCopy();
        Play(onLaptop);
        ComeBack();
        Driver.StepUntil(static () => GameCloudSaveAdapter.Instance.IsKeptWaiting, 5);
        Driver.Click(gifts.skipButton);
        Driver.StepUntil(() => reward.IsOpen, 5);
        Driver.Run(1);
        // With the board closed nothing but the reward holds the restart back, and a second later
        // the camp must still stand.
        Assert.Equal((true, false), (reward.IsOpen, Run.onTransition));
        NoticeSystemManager news = NoticeSystemManager.Instance;
        // Shown before the reward is closed, so that there is no moment without something open in
        // which the camp could begin anew. Its duration of 0 leaves the closing to the test.
        news.ShowNotice(new() { titleKey = "News", autoCloseDuration = 0 });
        reward.Close();
        Driver.Run(2);
        Assert.Equal((true, false), (news.IsShowingNotice, Run.onTransition));
        news.CloseCurrentNotice();
        // With the last thing closed the restart must come after all: it was put off, not dropped.
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 5);
        Devices.Stop(atHome);
    }

    /// <summary>
    /// The server takes no save that lacks what was played elsewhere, and the laptop has no time to begin anew with it.
    /// </summary>
    [Fact]
    public void What_was_won_last_is_at_home_though_that_was_on_meanwhile()
    {
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GameDriver onLaptop = Driver;
        Play(atHome);
        Save.Local.runCount = 5;
        Save.Local.hiddenMineFloorProgress = 4;
        // The game at home is newer, and keeps something of which the laptop knows nothing.
        Save.RestoreGameDataSnapshot(
            Save.Text.Read("""{"moons":2,""" + Save.Text.Write(Save.CurrentGameData)[1..]),
            validate: false
        );
        SendCopy();
        Devices.Stop(atHome);
        Play(onLaptop);
        // The laptop has not returned from a rest, so it knows nothing of home's copy. Its lower
        // count conflicts with the 5, while the unlocked item is a gain that home lacks.
        Save.Local.runCount = 1;
        Save.Local.unlockedBossBlessingItemIds.Add(6);
        foreach (ForgetfulFiles device in (ForgetfulFiles[])[Home, Laptop])
        {
            // The first round closes the laptop's game, which is its last chance to hand over what
            // was won there.
            GoTo(device);
            // 5 and 4 come from home and 6 from the laptop. Neither save may simply replace the
            // other, and the lower count of 1 must not win.
            Assert.Equal(
                (5, 4, 6),
                (
                    Save.Local.runCount,
                    Save.Local.hiddenMineFloorProgress,
                    Assert.Single(Save.Local.unlockedBossBlessingItemIds)
                )
            );
            // The unknown field has to survive reading, merging and writing on both devices.
            Assert.Contains("\"moons\":2", Save.Text.Write(Save.CurrentGameData), StringComparison.Ordinal);
        }
    }

    /// <summary>The player looks in, goes, and is back before the game may ask the server again.</summary>
    [Fact]
    public void When_he_comes_back_very_soon_the_server_is_asked_a_little_later()
    {
        Driver.Run(3);
        int before = Asked();
        // The second return comes 7 seconds after the first, 2 of play and 5 away, which is too
        // soon for another question: two returns, one call.
        Leave();
        Leave();
        Assert.Equal(before + 1, Asked());
        // A move every second leaves no rest that would count as a new return, so the one further
        // call is the question that was put off. Over 15 seconds it must not be repeated.
        for (int second = 0; second < 15; second++)
        {
            Driver.MoveFinger(InputEvent.Mouse, default);
            Driver.Run(1);
        }
        Assert.Equal(before + 2, Asked());

        void Leave()
        {
            Driver.Game.Application.SetFocus(false);
            Driver.Run(5);
            Driver.Game.Application.SetFocus(true);
            Driver.Run(2);
        }
    }

    [Fact]
    public void When_he_comes_back_without_a_line_the_server_is_asked_once_there_is_one()
    {
        Driver.Run(25);
        // The line is cut after the rest and before the key press, so the return itself is noticed
        // but its question cannot be answered.
        Driver.Server.IsCut = true;
        Driver.Press(Key.LeftShift);
        Driver.Run(15);
        Driver.Server.IsCut = false;
        // Counted after the cut, so that attempts made without a line do not matter.
        int before = Asked();
        for (int second = 0; second < 30; second++)
        {
            Driver.MoveFinger(InputEvent.Mouse, default);
            Driver.Run(1);
        }
        // The missed question is made up for once, although he goes on moving the mouse for 30
        // seconds.
        Assert.Equal(before + 1, Asked());
    }

    [Fact]
    public void What_the_camp_has_introduced_on_one_device_is_not_new_on_another()
    {
        Assert.Equal("exchange", Arrive());
        GoTo(Laptop);
        // The laptop passes over what was shown at home and goes on with the next thing, so the
        // record travels with the save.
        Assert.Equal("pass", Arrive());
        GoTo(Home);
        // Two are enough for a day.
        Assert.Null(Arrive());
        // Moves the clock that the devices share, so the limit of two, one at home and one on the
        // laptop, no longer holds.
        Devices.Clock.Begin += TimeSpan.FromDays(1);
        Assert.Equal("membership", Arrive());
        // The laptop would show the same, and hears of it only when he is in its camp already.
        Devices.Close(Driver);
        // Start of the base class would step past the very moments in question while it waits for
        // the camp, so the game is started directly here.
        Driver = Devices.Start(Laptop);
        Driver.Server.DelaySeconds = 0.5f;
        Driver.StepUntil(
            () =>
            {
                // Runs at every step of the wait, so the popup may not show even briefly before
                // the game begins anew.
                Assert.False(PopupCanvasManager.Instance.newContent.IsActive);
                return Driver.Game.Application.RestartScene is not null;
            },
            10
        );

        // Brings the player into the camp with enough progress for new things, and returns the
        // name of the one introduced, or null if the arrival ends without any.
        string? Arrive()
        {
            // Set on each call, because a game that has just started has loaded its values from a
            // save.
            Save.Server.highestNormalStageCleared = 2;
            Save.Server.deathCount = 10;
            NewContentPopup news = PopupCanvasManager.Instance.newContent;
            Run.Arrival.CampStands();
            // Ends in one of two ways: the popup is there, or the arrival is idle and play is not
            // paused. The second one means that nothing new is coming.
            Driver.StepUntil(
                () => news.IsActive || CampArrivalFlowManager.Instance.IsIdle && !Run.InGamePlayPauseCheck(),
                10
            );
            if (!news.IsActive)
                return null;
            Driver.Run(0.5f);
            var features = new List<NewFeature>();
            news.Object.GetAllInChildren(features);
            Driver.Click(news.CloseButton);
            Driver.Run(1);
            // Single also fails if the popup introduces several things at once.
            return features.Single().Object.Name;
        }
    }

    /// <summary>
    /// No save has come from there yet, so only the server tells of it. What a camp shows was chosen when it was built.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void An_open_camp_is_built_anew_for_what_was_learnt_or_won_elsewhere(bool isLesson)
    {
        Driver.Run(3);
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GameDriver onLaptop = Driver;
        // Two sources of the same kind of news: a lesson that is really finished on the laptop, or
        // a won stage that is put into home's answer from the server below.
        if (isLesson)
            Run.LessonRecords.Finish(TaughtLesson.Heroes);
        Driver.Run(3);
        Play(atHome);
        if (!isLesson)
            Driver.Server.Instead = new Dictionary<string, string>
            {
                ["saveGetSnapshot"] =
                    """{"ok":true,"data":{"ok":true,"serverFields":{"hasHighestNormalStageCleared":true"""
                    + ""","highestNormalStageCleared":0}}}""",
            };
        Driver.Run(25);
        // With this click he comes back, and he reads first.
        Driver.Click(Driver.Find<UserProfileCampButtonBinder>());
        Driver.Run(5);
        // The news is known by now, but the open profile holds the restart back.
        Assert.Equal((null, true), (Driver.Game.Application.RestartScene, Popups.Get<UserProfilePopupUI>().IsOpen));
        UIManager.Instance.ForceCloseAll();
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 5);
        // The open game has taken over the values before it restarts. In the lesson's case no
        // stage was won, so that number stays at -1.
        Assert.Equal(
            (isLesson, isLesson ? -1 : 0),
            (Save.Server.heroPickUpTutorialDone, Save.Server.highestNormalStageCleared)
        );
        // Once is enough.
        Devices.Close(Driver);
        // Start is used and not GoTo, which would quietly begin a second time and so hide a
        // restart that repeats itself.
        Driver = Start(Home);
        Driver.Run(10);
        Assert.Null(Driver.Game.Application.RestartScene);
        Devices.Stop(onLaptop);
    }

    /// <summary>The settings of a device, and things that the player has seen there, stay as they are.</summary>
    [Fact]
    public void An_open_camp_takes_progress_from_elsewhere_but_keeps_the_settings_of_its_device()
    {
        Driver.Ask(static ct => UserProfileService.Instance.UpdateDisplayNameAsync("Ida", ct));
        GameDriver atHome = Driver;
        // Both starts of the laptop get the same passage, so that the second one goes on with the
        // account of the first.
        var passage = new AccountPassage();
        Driver = Start(Laptop, passage, tellsNews: true);
        GameDriver onLaptop = Driver;
        Driver.StepUntil(static () => Popups.Get<NoticePopupUI>().IsOpen, 20);
        Popups.Get<NoticePopupUI>().Close();
        // These differ from what home will send, and they are set before the laptop hears of
        // home's save.
        Save.Local.sfxVolume = 0.3f;
        Save.Local.isBgmOn = false;
        // The language came from the system: the player has never chosen one on this device.
        Game.Of<KeyValueStore>().Delete("pref_locale_code");
        Play(atHome);
        // Home changes language, volume and count together. Of the three, the laptop may take over
        // the count alone.
        PreferredLanguage.Choose(LanguageType.German);
        Save.Local.sfxVolume = 0.7f;
        Save.Local.runCount = 5;
        SendCopy();
        Play(onLaptop);
        ComeBack();
        Driver.StepUntil(() => Driver.Game.Application.RestartScene is not null, 10);
        Devices.Close(Driver);
        // GoTo takes neither the passage nor the news, so the restart is done by hand. The line is
        // cut before the first step, so what shows up comes from the device itself.
        Driver = Devices.Start(Laptop, accounts: passage, tellsNews: true);
        Driver.Server.IsCut = true;
        // The same condition as in Start of the base class, but without the server session, which
        // cannot become ready while the line is cut.
        Driver.StepUntil(
            static () =>
                Run
                    is {
                        CurrentState: GameManager.GameState.Camp,
                        onTransition: false,
                        ActivePlayer.ThisGrid: not null
                    },
            30
        );
        // The name was given at home and the profile has not been fetched, so it must have come
        // along without an answer from the server in this game.
        Assert.Equal(
            ("Ida", false),
            (
                Driver.Find<UserProfileCampButtonBinder>().summaryDisplayNameText.Value,
                UserProfileService.Instance.HasFetched
            )
        );
        Driver.Server.IsCut = false;
        Driver.Run(20);
        // The count is home's 5, while volume and music are the laptop's own and German was not
        // taken over. The notice closed before the restart does not open again.
        Assert.Equal(
            (5, 0.3f, false, "ko-KR", false),
            (
                Save.Local.runCount,
                Save.Local.sfxVolume,
                Save.Local.isBgmOn,
                Save.Local.preferredLocaleCode,
                Popups.Get<NoticePopupUI>().IsOpen
            )
        );
        Devices.Stop(atHome);
    }

    /// <summary>
    /// The player has ended the same lesson on the other device, while it waited for him on this one.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_lessons_box_that_was_opened_elsewhere_sends_nobody_away(bool isWorn)
    {
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        GameDriver onLaptop = Driver;
        EquipmentItem ring = Driver.Ask(static _ => GachaManager.Instance.RequestFreeGacha()).Single();
        // The lesson has the player put on a ring. Once he meets one that already sits on his
        // hand, once one that lies in the bag.
        if (isWorn)
        {
            EquipmentManager.Instance.Equip(EquipmentManager.Instance.Inventory.Single());
            Driver.Run(3);
        }
        Play(atHome);
        TutorialManager lessons = TutorialManager.Instance;
        bool hasEnded = false,
            isTold = false;
        Assert.True(
            lessons.StartTutorialSequence(
                TutorialStepType.CampWakeUp,
                Run.ActivePlayer.Object,
                onComplete: () => hasEnded = true,
                forceStart: true
            )
        );
        // Plays the lesson as a newcomer would, until its end. Being sent out of the lesson would
        // keep hasEnded false and use up the 60 seconds.
        new Newcomer(Driver, new(1)).Until(
            () =>
            {
                // The message can be gone at the next step, so having seen it once is held on to.
                isTold |=
                    PopupCanvasManager.Instance.messages.systemMessageUIType2.messageText.Value
                    == Game.Of<Texts>().Get("refused.ERR_FREE_GACHA_COOLDOWN");
                return hasEnded;
            },
            60
        );
        // The server refused a second free draw and he was told so, yet the lesson counts as done,
        // and the bag holds the one ring from the laptop.
        Assert.Equal(
            (true, true, ring.itemID),
            (isTold, Save.Server.campWakeUpTutorialDone, Save.Runtime.inventory.equipment.Single().itemId)
        );
        // In both cases the ring is worn at home in the end, whether it was put on there or on the
        // laptop.
        Assert.Equal(ring.itemID, EquipmentManager.Instance.EquippedItems[ring.equipmentType].Data.itemID);
        Devices.Stop(onLaptop);
    }

    /// <summary>How often the server was asked for this; unless another function is named, for the save.</summary>
    int Asked(string function = "saveGetSnapshot") => Driver.Server.Calls.Count(call => call.Function == function);

    /// <summary>Comes back after a rest. A shorter one is enough for a player who has left the window.</summary>
    void ComeBack(Sign with)
    {
        // The focus goes before the rest begins, because the time without focus is what counts for
        // this sign.
        if (with == Sign.Window)
            Driver.Game.Application.SetFocus(false);
        Driver.Run(with == Sign.Window ? 5 : 25);
        switch (with)
        {
            case Sign.Window:
                // The mouse is over the window before it clicks there.
                Driver.MoveFinger(InputEvent.Mouse, default);
                // A moment between the two, so that the move reaches the game while it still has
                // no focus.
                Driver.Run(0.2f);
                Driver.Game.Application.SetFocus(true);
                break;
            case Sign.Key:
                Driver.Press(Key.LeftShift);
                break;
            case Sign.Mouse:
                Driver.MoveFinger(InputEvent.Mouse, default);
                break;
            default:
                // The place of the pot in the world is turned into a point on the canvas, so the
                // tap hits it wherever the camera stands.
                Driver.Tap(Driver.Find<Camera>().ToCanvas(Driver.Find<CookPot>().Object.Position));
                break;
        }
    }
}
