/*
 * Plays Hazel's shop in a driven game: the hero wakes with some karma, opens her counter, and
 * clicks or keys lead to purchases, to the open portal and to the next run. HazelsCamp supplies
 * the shared helpers such as WakeUp, OpenShop and Raised, and the Driver that lets time pass.
 * Goods and the flag of the first lesson are set before he wakes. A purchase takes two touches
 * with a pause between them, one to choose and one to buy, which is why so many clicks are
 * followed by a short run.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class KarmaShopTests : HazelsCamp
{
    [Fact]
    public void He_buys_with_his_second_touch_but_not_while_he_still_walks_or_double_clicks()
    {
        Sell(KarmaShopStatType.Hp);
        WakeUp(karma: 6);
        float health = Hero.MaxHp;
        Walk(Key.W, Key.W, Key.W, Key.A);
        Driver.StepUntil(() => Shop.popup.IsOpen, maxSeconds: 2);
        // These clicks still belong to the walk that has led him here.
        for (int click = 0; click < 2; click++)
            Driver.Click(Shop.slots[0]);
        Assert.Equal(6, Karma.CurrentKarmaPoints);
        // The counter is open before it takes clicks. Its canvas group stays locked for a while,
        // and both clicks above fell into that time, so his 6 karma are untouched.
        Driver.StepUntil(() => !Shop.popup.canvasGroup.isLocked, maxSeconds: 2);
        Driver.Run(0.1f);
        // Nobody has read what he buys by a double click.
        for (int click = 0; click < 2; click++)
            Driver.Click(Shop.slots[0]);
        Assert.False(Shop.slots[0].ownedMark.IsActive);
        // The first click of the pair has chosen the good, and the second came too soon to buy it.
        // After this pause one more click is enough, because the choice still stands.
        Driver.Run(0.5f);
        Driver.Click(Shop.slots[0]);
        Assert.True(Shop.slots[0].ownedMark.IsActive);
        Assert.Equal((6f - 1, Raised(health)), (Karma.CurrentKarmaPoints, Hero.MaxHp));
        Assert.Equal(1, AchievementManager.Instance.GetTotalProgress(AchievementTriggerType.TradeWithHazel));
    }

    /// <summary>
    /// The key that leaves, pressed once more, would speak to Hazel again, since he stands beside her.
    /// </summary>
    [Fact]
    public void Leaving_opens_the_portal_and_the_next_press_does_not_open_the_shop_again()
    {
        WakeUp(karma: 6);
        Walk(Key.W, Key.W, Key.W, Key.A);
        Assert.False(IsPortalOpen);
        Driver.StepUntil(() => Shop.popup is { IsOpen: true, canvasGroup.isLocked: false }, maxSeconds: 4);
        Driver.Run(0.5f);
        Driver.Click(Shop.reincarnateButton);
        Driver.StepUntil(() => !Shop.popup.Object.IsActive, maxSeconds: 2);
        Assert.True(IsPortalOpen);
        // A moment later he means her.
        foreach (bool opens in new[] { false, true })
        {
            // The first press comes right after leaving and must do nothing. The second comes 1.2
            // seconds later, after two runs of 0.6, and opens the counter.
            Driver.Press(Key.Space);
            Driver.Run(0.6f);
            Assert.Equal(opens, Shop.popup.IsOpen);
            Driver.Run(0.6f);
        }
        // He has only turned back to her.
        Assert.Equal(1, Save.Local.metPeople["hazel"].visits);
    }

    [Fact]
    public void What_he_has_bought_makes_him_stronger_for_one_run()
    {
        WakeUp(karma: 6);
        float health = Hero.MaxHp;
        // Buys through the karma manager and not at the counter, since only the effect on the run
        // matters here.
        Karma.TryBuyStatUpgradeAsync(KarmaShopStatType.Hp);
        GoOut();
        // Going out also takes the karma that he has not spent, so 0 is left and not the rest of
        // the 6.
        Assert.Equal((Raised(health), 0f), (Hero.MaxHp, Karma.CurrentKarmaPoints));
        WakeUp(karma: 0);
        // The bought level is gone after one run. With no karma to spend he finds the portal open
        // at once, while with 6 he would first have to leave the counter.
        Assert.Equal((health, true), (Hero.MaxHp, IsPortalOpen));
        GoOut();
        Assert.Equal(health, Hero.MaxHp);
    }

    /// <summary>15% of the attack that he was born with were less than 15% of the one that he had.</summary>
    [Fact]
    public void His_attack_rises_by_as_much_as_Hazel_has_said()
    {
        Sell(KarmaShopStatType.Attack);
        WakeUp(karma: 6);
        // Sets the attack that he has apart from the one that he was born with. Without such a
        // bonus, a promise reckoned from the wrong one of the two could go unnoticed.
        Hero.AttributeSystem.AddModifier(
            StatType.Attack,
            new(0.6f, ModifierType.Percent, this, StatModifierLayer.Meta)
        );
        OpenShop();
        for (int level = 0; level < 2; level++)
        {
            float before = Hero.AttackDamage;
            Driver.Click(Shop.slots[0]);
            Driver.Run(0.5f);
            // The promise has to be read between the two clicks: the first one shows it and the
            // second one buys. The loop goes round twice because the second level starts from an
            // attack that has already risen.
            string promised = Shop.chatBalloon.title.Value;
            Driver.Click(Shop.slots[0]);
            Driver.Run(0.5f);
            Assert.Equal($"공격력 +{Hero.AttackDamage - before}", promised);
        }
    }

    [Fact]
    public void Without_karma_he_reads_that_it_is_too_dear()
    {
        Sell(KarmaShopStatType.Hp);
        WakeUp(karma: 0);
        OpenShop();
        for (int tap = 0; tap < 2; tap++)
        {
            Driver.Click(Shop.slots[0]);
            Driver.Run(0.5f);
        }
        // The second click is the one that would buy. It leaves his karma at 0 and not below, and
        // her balloon gives the reason.
        Assert.Equal(
            (Game.Of<Texts>().Get("hazel.too-dear.about"), 0f),
            (Shop.chatBalloon.chat.Value, Karma.CurrentKarmaPoints)
        );
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_he_has_bought_outlasts_a_closed_game_and_another_mode(bool isClosed)
    {
        float health = Hero.MaxHp;
        WakeUp(karma: 6);
        // Counted before the purchases, since buying CurseCount takes one curse away at once.
        int curses = BingoManager.Instance.GetCursedSlots().Count(isCursed => isCursed);
        foreach (
            KarmaShopConsumableType type in new[] { KarmaShopConsumableType.Gold, KarmaShopConsumableType.CurseCount }
        )
            Karma.TryBuyConsumableAsync(type, 1, priceOverride: 1);
        // The price override makes each of the two consumables cost 1, so the 6 karma also cover
        // this level of health.
        Karma.TryBuyStatUpgradeAsync(KarmaShopStatType.Hp);
        if (isClosed)
        {
            float left = Karma.CurrentKarmaPoints;
            Driver.Dispose();
            // The old game is shut down before the new one starts, and Driver has to be replaced
            // because the later steps act through it.
            Driver = Start();
            // He can still spend the rest, and then go on.
            Assert.Equal(
                (RoomType.KarmaShop, left, false),
                (Run.CurrentRoom?.Type, Karma.CurrentKarmaPoints, IsPortalOpen)
            );
            // Giving all that is left as the price brings his karma to 0, whatever the purchases
            // before have cost.
            Karma.TryBuyConsumableAsync(KarmaShopConsumableType.Key, 1, (int)left);
            OpenShop();
            Shop.popup.GoBack();
            Driver.StepUntil(() => IsPortalOpen, maxSeconds: 2);
            GoToLobby();
        }
        else
        {
            // The snapshot has to be taken before the other mode begins, because the return to the
            // camp further down restores his preparation from it.
            Run.Home.LeftBehind = Save.CreateHubPreparationSnapshot(includeBlessings: true);
            StageEntry.Begin(GameModeType.GoldenGhoul);
            Driver.StepUntil(() => Run.CurrentRoomPhase != GameManager.RoomPhase.None, maxSeconds: 15);
            // The other mode neither shows the bought health nor uses it up; it is still due in
            // the run that BeginRun starts.
            Assert.Equal(health, Hero.MaxHp);
            Run.ReturnToCamp(restoreHubPreparation: true, suppressDailyGiftAutoOpen: true, () => { });
            WaitForLobby();
        }
        BeginRun();
        Assert.Equal(
            (Raised(health), 5 + 1, curses - 1),
            (Hero.MaxHp, ItemManager.Instance.Gold, BingoManager.Instance.GetCursedSlots().Count(isCursed => isCursed))
        );
    }

    /// <param name="isRefused">The server refuses its price. Otherwise its next room is missing.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_he_has_bought_for_a_run_that_is_undone_lies_ready_for_the_next_one(bool isRefused)
    {
        WakeUp(karma: 6);
        int curses = Curses();
        Karma.TryBuyConsumableAsync(KarmaShopConsumableType.CurseCount, 1, priceOverride: 1);
        Assert.Equal(curses - 1, Curses());
        GoToLobby();
        // Stands for a blessing that her resonance stone has granted. When the run is undone, it
        // is expected back as one pending stone, not as a blessing.
        Hero.currentPlayerBlesses.AddBlessing(
            new BlessInstance(Driver.Content.Get<Bless>("long-sword"), 1) { FromKarmaShopResonanceGrant = true }
        );
        // In the refused case the server is out of reach while the run begins. It comes back just
        // before the refusal is laid ready, and the game isn't driven in between, so the payment
        // meets the refusal.
        Driver.Server.IsCut = isRefused;
        BeginRun();
        Driver.Server.IsCut = false;
        if (isRefused)
            Driver.Server.Instead = new Dictionary<string, string>
            {
                ["gameWalletSpendSatiety"] = """{"ok":true,"data":{"ok":false,"error":"ERR_INSUFFICIENT"}}""",
            };
        else
            Run.RoomFailure.Abort(0, 1, null, "its room is missing");
        Driver.StepUntil(static () => Run.CurrentState == GameManager.GameState.Camp, maxSeconds: 60);
        WaitForLobby();
        // The failure was provoked, so whatever errors it has logged don't count against the test.
        Driver.Log.Errors.Clear();
        Assert.Equal((curses - 1, 1), (Curses(), Bought.karmaShopPendingResonanceStones));

        static int Curses() => BingoManager.Instance.GetCursedSlots().Count(static isCursed => isCursed);
    }

    /// <summary>Killed at any moment, the game has both his payment and the bare cushion, or neither.</summary>
    [Fact]
    public void Whoever_starts_the_game_in_her_shop_again_finds_her_goods_as_they_were()
    {
        KarmaShopCatalog all = Karma.shopCatalog;
        // Few goods keep the number of purchases small: the first stat upgrade, two kinds of
        // consumables and the blessings, which the loop below passes over.
        Karma.shopCatalog = new()
        {
            statUpgrades = all.statUpgrades[..1],
            consumables =
            [
                .. all.consumables.Where(sold =>
                    sold.type is KarmaShopConsumableType.EquipmentGachaNormal or KarmaShopConsumableType.Gold
                ),
            ],
            blessUnlocks = all.blessUnlocks,
        };
        WakeUp(karma: 20);
        OpenShop();
        // Has to begin after the counter is open and before the first purchase, so that the disks
        // it finds come from the time of the purchases and of the new goods.
        var killed = new KilledDisks(Driver, Disk);
        // Holds each state of the counter that the player has seen, beginning with the untouched
        // one. States that repeat count once, so many disks may lead back to the same one.
        HashSet<string> seen = [Counter()],
            found = [];
        foreach (KarmaUIController.OfferSlot slot in Shop.slots)
        {
            // The server would ask where he has won the others.
            if (slot.icon.picture.Name is not ("icons/heart" or "icons/coin"))
                continue;
            for (int touch = 0; touch < 2; touch++)
            {
                Driver.Click(slot);
                Driver.Run(0.6f);
            }
            seen.Add(Counter());
        }
        Driver.Click(Shop.rerollAdFreeButton);
        Driver.Run(0.6f);
        seen.Add(Counter());
        foreach ((_, ForgetfulFiles disk) in killed.Found)
        {
            StartAgain(disk);
            OpenShop();
            found.Add(Counter());
        }
        // Four states are expected: untouched, after the heart, after the coin, and after the new
        // goods. A disk with a payment but no bare cushion, or the reverse, would add a line that
        // was never seen.
        Assert.Equal((4, string.Join('\n', seen)), (seen.Count, string.Join('\n', found)));
    }

    /// <summary>Her gift is a level of health.</summary>
    [Fact]
    public void Her_first_lesson_gives_its_gift_once_also_if_the_game_is_killed_at_any_moment_of_it()
    {
        Save.Server.deathTutorialStarted = true;
        WakeUp(karma: 0);
        // Lets the saving that belongs to his waking end first, so that the disks found later
        // differ by the lesson alone.
        Driver.FinishSaving();
        var killed = new KilledDisks(Driver, Disk);
        GoOnLearning();
        // Collects the level of health found at each start, before the lesson goes on. It must
        // hold both 0 and 1 in the end, which proves that the game was killed before the gift as
        // well as after it.
        HashSet<int> hadBefore = [];
        foreach ((double at, ForgetfulFiles disk) in killed.Found)
        {
            StartAgain(disk);
            hadBefore.Add(Bought.karmaShopPermHp);
            if (!Save.IsDeathTutorialDone)
                GoOnLearning();
            // The moment is compared with itself only so that a failure names it. The level must
            // be 1 whether the lesson was played again or was already done.
            Assert.Equal((at, true, 1), (at, Save.IsDeathTutorialDone, Bought.karmaShopPermHp));
        }
        Assert.Equal([0, 1], hadBefore.Order());

        void GoOnLearning()
        {
            NewPlayer.Listen(Driver, TutorialStepType.GameOver);
            OpenShop();
            for (int touch = 0; touch < 2; touch++)
            {
                Driver.Click(Shop.slots[2]);
                Driver.Run(0.8f);
            }
            Driver.Click(Shop.reincarnateButton);
            NewPlayer.Listen(Driver, TutorialStepType.KarmaShopReturn);
        }
    }

    /// <summary>
    /// The game was closed after the server had heard of the lesson's end, and before the disk had. Its answer comes
    /// while the lesson waits for the cover.
    /// </summary>
    [Fact]
    public void The_portal_is_open_if_only_the_server_knows_that_her_first_lesson_is_over()
    {
        Save.Server.deathTutorialStarted = true;
        Save.Runtime.karmaLevelPoints = 0;
        // He wakes without the usual wait for play, so that the server's flag can change while the
        // portal is still shut.
        Run.Waking.Come(hasFallen: false);
        Assert.False(IsPortalOpen);
        Save.Server.deathTutorialDone = true;
        Driver.WaitForPlay();
        Driver.Run(0.5f);
        Assert.True(IsPortalOpen);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void After_the_first_death_he_takes_the_one_gift_and_the_next_run_has_it(bool isByKeys)
    {
        Save.Server.deathTutorialStarted = true;
        WakeUp(karma: 0);
        NewPlayer.Listen(Driver, TutorialStepType.GameOver);
        float health = Hero.MaxHp;
        if (isByKeys)
            Driver.Press(Key.Enter);
        OpenShop();
        // Only the third offer can be touched during the lesson, which is why the lesson tests
        // click slot 2.
        Assert.Equal([false, false, true, false, false], Shop.slots.Select(slot => slot.Object.IsOn));
        Shop.popup.GoBack();
        if (!isByKeys)
            Driver.Click(Shop.reincarnateButton);
        // Neither going back nor the button that leaves closes the counter while the gift is still
        // to be taken.
        Assert.True(Shop.popup.IsOpen);
        // Players with keys find the frame around the next offer.
        for (int touch = 0; touch < 2; touch++)
            Touch(Shop.slots[2]);
        Driver.Run(0.8f);
        Touch(Shop.reincarnateButton);
        Driver.StepUntil(() => !Shop.popup.IsOpen, maxSeconds: 2);
        NewPlayer.Listen(Driver, TutorialStepType.KarmaShopReturn);
        // The server remembers it. It would have come along without a line as well.
        Driver.StepUntil(
            () => Save.Server.permanentLevels.Exists(known => known is { type: KarmaShopStatType.Hp, level: 1 }),
            maxSeconds: 5
        );
        GoOut();
        Assert.Equal(Raised(health), Hero.MaxHp);

        // With keys the element is ignored: Enter acts on whatever the cursor is at. That case
        // therefore passes only if the cursor comes to the right button by itself.
        void Touch(Component element)
        {
            if (!isByKeys)
                Driver.Click(element);
            else
                Driver.Press(Key.Enter);
            Driver.Run(0.5f);
        }
    }

    /// <summary>The player has read Hazel's words with the same key, until her counter came.</summary>
    [Theory]
    [InlineData(6, true)]
    [InlineData(0, false)]
    public void A_key_leaves_only_when_he_can_buy_nothing(int karma, bool stays)
    {
        Sell(KarmaShopStatType.Hp);
        WakeUp(karma);
        Driver.Press(Key.Enter);
        OpenShop();
        Driver.Press(Key.Enter);
        Driver.Run(0.5f);
        // His karma is the same in both cases. With 6 the single press can at most choose a good,
        // and with 0 it closes the counter.
        Assert.Equal((stays, (float)karma), (Shop.popup.IsOpen, Karma.CurrentKarmaPoints));
    }

    /// <summary>He has opened it on another machine while he stood at this counter.</summary>
    [Fact]
    public void A_blessing_that_he_has_by_now_costs_nothing_and_he_reads_that()
    {
        // Only blessings of the third tier are left, so the first slot is sure to hold one of
        // them.
        Karma.shopCatalog = new()
        {
            blessUnlocks =
            [
                .. Karma.shopCatalog.blessUnlocks.Where(sold => sold.randomUnlockFromTier == BlessUnlockTier.Tier3),
            ],
        };
        WakeUp(karma: 6);
        OpenShop();
        Driver.Click(Shop.slots[0]);
        Driver.Run(0.8f);
        // Happens between choosing and buying. All locked blessings of the tier are opened, so it
        // doesn't matter which one the slot holds.
        Save.Server.unlockedBlessingItemIds.AddRange(
            Karma.Locked.Of(BlessUnlockTier.Tier3).Select(blessing => blessing.itemID)
        );
        Driver.Click(Shop.purchaseButton);
        Driver.Run(0.1f);
        Assert.Equal((Game.Of<Texts>().Get("karma_shop_error"), 6f), (Driver.Message, Karma.CurrentKarmaPoints));
        // The blessing is also taken off the cushion, so he can't try to buy it once more.
        Assert.False(Shop.slots[0].icon.IsActive);
    }

    [Fact]
    public void A_second_tap_waits_for_the_advertisement_that_the_first_one_has_asked_for()
    {
        SlowAds ads = SlowAds.For(Driver);
        WakeUp(karma: 6);
        OpenShop();
        Driver.Click(Shop.rerollButton);
        Driver.Click(Shop.rerollButton);
        // The first tap is still waiting for its advertisement, and the second one is passed over
        // without a message.
        Assert.Empty(Driver.Message);
        // SlowAds holds both callbacks until the test calls them: first the reward, then the
        // closing. Only then are the new goods laid out and the button spent.
        ads.Reward?.Invoke();
        ads.Closed?.Invoke();
        Driver.Run(0.1f);
        Assert.False(Shop.rerollButton.Object.IsOn);
    }

    /// <summary>The button for new goods comes last, since it takes the old ones away.</summary>
    [Theory]
    [InlineData(540, 960)]
    [InlineData(1024, 768)]
    [InlineData(1280, 720)]
    public void Keys_go_from_one_good_to_the_next_and_below_them_to_new_ones(int width, int height)
    {
        Driver.Game.Screens.Window = new CanvasFit(width, height).Window;
        GoOut();
        WakeUp(karma: 6);
        Driver.Press(Key.Enter);
        OpenShop();
        // Gives the walk a fixed start. Each row of the table goes on from where the one before
        // has ended, so the rows can't be reordered.
        KeyCursor.Instance.Offer(Shop.slots[0].buyButton);
        foreach (
            (Key key, Button at) in new[]
            {
                (Key.Enter, Shop.slots[0].buyButton),
                (Key.D, Shop.slots[1].buyButton),
                (Key.A, Shop.slots[0].buyButton),
                (Key.S, Shop.selectCancelButton),
                (Key.D, Shop.purchaseButton),
                (Key.D, Shop.rerollAdFreeButton),
            }
        )
        {
            Driver.Press(key);
            Driver.Run(0.8f);
            // The key is on both sides only so that a failure tells which step went wrong.
            Assert.Equal((key, at), (key, KeyCursor.Instance.At));
        }
    }

    /// <summary>He wants to leave, and has just touched one of her goods.</summary>
    [Theory]
    [InlineData(540, 960)]
    [InlineData(1024, 768)]
    [InlineData(1280, 720)]
    public void Where_the_way_out_was_nobody_buys(int width, int height)
    {
        Sell(KarmaShopStatType.Hp);
        Driver.Game.Screens.Window = new CanvasFit(width, height).Window;
        WakeUp(karma: 6);
        OpenShop();
        // Has to be measured before a good is touched, because the choice brings other buttons to
        // the counter.
        Area way = ElementsInReach.AreaOf(Shop.reincarnateButton);
        Driver.Click(Shop.slots[0]);
        Driver.Run(0.6f);
        Assert.True(Shop.purchaseButton.IsActive);
        Assert.False(way.Touches(ElementsInReach.AreaOf(Shop.purchaseButton)));
        for (int tap = 0; tap < 2; tap++)
            Driver.Tap(way.Middle);
        // Two taps where the way out was neither buy nor leave: the counter is open and all 6
        // karma are there.
        Assert.Equal((true, 6f), (Shop.popup.IsOpen, Karma.CurrentKarmaPoints));
        Driver.Run(0.6f);
        // The key that lays something back doesn't leave either.
        Driver.Click(Shop.slots[0]);
        Driver.Run(0.6f);
        for (int press = 0; press < 3; press++)
        {
            // If the cursor is nowhere yet, the place that it is offered counts, since the next
            // key would go there. Enter must never find the purchase button in any of the three
            // presses.
            Assert.NotEqual(Shop.purchaseButton, KeyCursor.Instance.At ?? KeyCursor.Instance.Offered);
            Driver.Press(Key.Enter);
            Driver.Run(0.6f);
        }
        Assert.Equal((true, 6f), (Shop.popup.IsOpen, Karma.CurrentKarmaPoints));
    }

    [Fact]
    public void After_a_purchase_keys_are_at_the_next_good_that_he_can_pay()
    {
        Karma.shopCatalog = new()
        {
            consumables =
            [
                .. Karma.shopCatalog.consumables.Where(sold =>
                    sold.type is KarmaShopConsumableType.Gold or KarmaShopConsumableType.CurseCount
                ),
            ],
        };
        WakeUp(karma: 9);
        Driver.Press(Key.Enter);
        OpenShop();
        Assert.Equal(Shop.slots[0].buyButton, KeyCursor.Instance.At);
        // The first press chooses the good and the second one buys it. The cursor then moves on to
        // the second slot without an arrow key.
        for (int press = 0; press < 2; press++)
        {
            Driver.Press(Key.Enter);
            Driver.Run(0.5f);
        }
        Assert.True(Shop.slots[0].purchaseEffect.IsActive);
        Assert.Equal(Shop.slots[1].buyButton, KeyCursor.Instance.At);
    }

    [Fact]
    public void Hazel_answers_at_her_counter_even_when_she_has_nothing_left_to_give()
    {
        Save.Server.deathTutorialStarted = true;
        WakeUp(karma: 0);
        NewPlayer.Listen(Driver, TutorialStepType.GameOver);
        Driver.Run(1);
        Walk(Key.A, Key.A, Key.W, Key.W, Key.W);
        NewPlayer.Listen(Driver, TutorialStepType.KarmaShop);
        Driver.StepUntil(() => Shop.popup is { IsOpen: true, canvasGroup.isLocked: false }, maxSeconds: 3);
        Driver.Run(0.1f);
        for (int touch = 0; touch < 2; touch++)
        {
            Driver.Click(Shop.slots[2]);
            Driver.Run(0.8f);
        }
        Driver.Click(Shop.reincarnateButton);
        NewPlayer.Listen(Driver, TutorialStepType.KarmaShopReturn);
        Driver.Run(1);
        // He has no karma and the gift is taken, so one more step towards her brings a line of
        // speech and not the counter.
        Walk(Key.W);
        Assert.Equal(
            (false, "문 열렸어. 또 이기고 와."),
            (Shop.popup.IsOpen, Driver.Find<SpeechBubbleUI>().messageText.Value)
        );
    }

    [Fact]
    public void After_an_interrupted_talk_he_can_speak_to_Hazel_again()
    {
        TutorialManager lessons = Driver.Find<TutorialManager>();
        Save.Server.deathTutorialStarted = true;
        WakeUp(karma: 0);
        NewPlayer.Listen(Driver, TutorialStepType.GameOver);
        Driver.Run(1);
        Walk(Key.W, Key.W, Key.W, Key.A);
        Assert.Equal(TutorialStepType.KarmaShop, lessons.CurrentStep);
        // Breaks off the lesson in the middle of her talk, before the counter has come. Touching
        // her once more has to begin that talk again and lead to the counter.
        lessons.StopTutorialSequence();
        Driver.Run(0.5f);
        Assert.False(Shop.popup.IsOpen);
        Walk(Key.A);
        NewPlayer.Listen(Driver, TutorialStepType.KarmaShop);
        Driver.StepUntil(() => Shop.popup.IsOpen, maxSeconds: 2);
    }

    [Fact]
    public void Nobody_is_kept_by_a_counter_without_a_gift()
    {
        Save.Server.deathTutorialStarted = true;
        // Called without a type, it leaves nothing to sell. The button then has to let him go,
        // though it holds him back while a gift lies there.
        Sell();
        WakeUp(karma: 0);
        NewPlayer.Listen(Driver, TutorialStepType.GameOver);
        OpenShop();
        Driver.Click(Shop.reincarnateButton);
        Driver.StepUntil(() => !Shop.popup.IsOpen, maxSeconds: 2);
        // Closing the counter isn't enough here: the portal opens only after her goodbye has been
        // heard.
        Assert.False(IsPortalOpen);
        NewPlayer.Listen(Driver, TutorialStepType.KarmaShopReturn);
        Assert.True(IsPortalOpen);
    }

    /// <summary>Hazel says goodbye, and the player clicks her words away.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_click_that_ends_her_goodbye_leads_through_the_portal_if_it_was_there(bool isThere)
    {
        Save.Server.deathTutorialStarted = true;
        Sell();
        WakeUp(karma: 0);
        NewPlayer.Listen(Driver, TutorialStepType.GameOver);
        OpenShop();
        Driver.Click(Shop.reincarnateButton);
        // Only waits, and doesn't click her words away, because the click below has to be the one
        // that ends them.
        Driver.Run(2.5f);
        // Half a unit above the portal's position still hits it, while 3 units below misses it.
        // Both are turned from room into canvas coordinates before the touch.
        Vector2 place = Driver.Find<KarmaShopPortal>().Object.Position + new Vector2(0, isThere ? 0.5f : -3);
        place = Driver.Find<Camera>().ToCanvas(place);
        Driver.Touch(InputEvent.Mouse, place);
        Driver.Run(0.05f);
        Driver.Lift(InputEvent.Mouse, place);
        Driver.Run(5);
        Assert.Equal(isThere, Run.CurrentRoom?.Type == RoomType.Lobby);
    }

    /// <summary>Hazel has just said that the portal is open, and the hero stands before it.</summary>
    [Fact]
    public void The_first_press_leads_through_the_portal_that_still_opens()
    {
        WakeUp(karma: 1);
        KarmaShopPortal portal = Driver.Find<KarmaShopPortal>();
        // Sends him to the portal while it is still shut, and the run after it gives him time to
        // arrive.
        Hero.thisController.Use(portal.ThisGrid);
        Driver.Run(4);
        portal.Unlock();
        // Shorter than the opening takes, so the press falls into it. It is the only press, and
        // must still bring him to the lobby.
        Driver.Run(0.3f);
        Driver.Press(Key.W);
        Driver.StepUntil(() => Run.CurrentRoom?.Type == RoomType.Lobby, maxSeconds: 4);
    }

    /// <summary>His karma, and what he sees on her cushions.</summary>
    string Counter() =>
        $"{Karma.CurrentKarmaPoints} karma, new ones {Shop.rerollAdFreeButton.IsActive}: "
        + string.Join(
            ' ',
            Shop.slots.Select(slot => slot.icon.IsActive ? $"{slot.icon.picture.Name}={slot.priceText.Value}" : "-")
        );
}
