using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>From the bed beside Hazel into the next run and home again, with what was bought.</summary>
public sealed class KarmaShopTests : IDisposable
{
    readonly ForgetfulFiles _files = new();
    GameDriver _driver;

    public KarmaShopTests() => _driver = Start();

    static GameManager Run => GameManager.Instance;
    static KarmaManager Karma => KarmaManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static Player Hero => Run.ActivePlayer;
    static RunInventory Bought => Save.ActiveRun.inventory;
    static KarmaUIController Shop => Popups.Get<KarmaShopPopup>().Object.Get<KarmaUIController>();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void What_he_touches_twice_makes_him_stronger_for_one_run()
    {
        Sell(KarmaShopStatType.Hp);
        WakeUp(karma: 6);
        Assert.False(IsPortalOpen);
        float health = Hero.MaxHp;
        Walk(Key.W, Key.W, Key.W, Key.A);
        _driver.StepUntil(() => Shop.popup.IsOpen, maxSeconds: 2);
        // Whoever still taps from walking buys nothing by that.
        _driver.Click(Shop.slots[0]);
        _driver.Click(Shop.slots[0]);
        Assert.Equal(6, Karma.CurrentKarmaPoints);
        _driver.StepUntil(() => !Shop.popup.canvasGroup.isLocked, maxSeconds: 2);
        _driver.Run(0.1f);
        Assert.False(Shop.slots[0].ownedMark.IsActive);
        _driver.Click(Shop.slots[0]);
        _driver.Click(Shop.slots[0]);
        Assert.True(Shop.slots[0].ownedMark.IsActive);
        Assert.Equal(
            (5f, health * 1.2f, 1),
            (
                Karma.CurrentKarmaPoints,
                Hero.MaxHp,
                AchievementManager.Instance.GetTotalProgress(AchievementTriggerType.TradeWithHazel)
            )
        );
        _driver.Click(Shop.reincarnateButton);
        _driver.StepUntil(() => !Shop.popup.Object.IsActive, maxSeconds: 2);
        Assert.True(IsPortalOpen);
        // The key that leaves, pressed once more, speaks to whoever stands beside him. A moment later he means her.
        foreach (bool opens in new[] { false, true })
        {
            _driver.Press(Key.Space);
            _driver.Run(0.6f);
            Assert.Equal(opens, Shop.popup.IsOpen);
            _driver.Run(0.6f);
        }
        PopupCanvasManager.Instance.CloseKarmaShop();

        GoOut();
        Assert.Equal((health * 1.2f, 0f), (Hero.MaxHp, Karma.CurrentKarmaPoints));
        WakeUp(karma: 0);
        Assert.Equal((health, true), (Hero.MaxHp, IsPortalOpen));
        OpenShop();
        for (int tap = 0; tap < 2; tap++)
            _driver.Click(Shop.slots[0]);
        Assert.Equal(
            (Game.Of<Texts>().Get("hazel.too-dear.about"), 0f),
            (Shop.chatBalloon.chat.Value, Karma.CurrentKarmaPoints)
        );
        PopupCanvasManager.Instance.CloseKarmaShop();
        GoOut();
        Assert.Equal(health, Hero.MaxHp);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_he_has_bought_waits_for_the_next_run_while_the_game_is_closed_or_another_mode_played(bool isClosed)
    {
        float health = Hero.MaxHp;
        WakeUp(karma: 6);
        int curses = BingoManager.Instance.GetCursedSlots().Count(isCursed => isCursed);
        foreach (
            KarmaShopConsumableType type in new[] { KarmaShopConsumableType.Gold, KarmaShopConsumableType.CurseCount }
        )
            Karma.TryBuyConsumableAsync(type, 1, priceOverride: 1);
        Karma.TryBuyStatUpgradeAsync(KarmaShopStatType.Hp);
        if (isClosed)
        {
            _driver.Dispose();
            _driver = Start();
        }
        else
        {
            Run.Home.LeftBehind = Save.CreateHubPreparationSnapshot(includeBlessings: true);
            StageEntry.Begin(GameModeType.GoldenGhoul);
            _driver.StepUntil(() => Run.CurrentRoomPhase != GameManager.RoomPhase.None, maxSeconds: 15);
            Assert.Equal(health, Hero.MaxHp);
            Run.ReturnToCamp(restoreHubPreparation: true, suppressDailyGiftAutoOpen: true, () => { });
            _driver.StepUntil(
                () => Run.CurrentRoom?.roomData?.roomType == RoomType.Lobby && !Run.InGamePlayPauseCheck(),
                maxSeconds: 10
            );
        }
        Run.OnStageClear();
        _driver.StepUntil(
            () => Run.CurrentState == GameManager.GameState.InRun && !Run.InGamePlayPauseCheck(),
            maxSeconds: 15
        );
        Assert.Equal(
            (health * 1.2f, 5 + 1, curses - 1),
            (Hero.MaxHp, ItemManager.Instance.Gold, BingoManager.Instance.GetCursedSlots().Count(isCursed => isCursed))
        );
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void After_the_first_death_he_takes_the_one_gift_and_the_next_run_has_it(bool isByKeys)
    {
        Save.Server.deathTutorialStarted = true;
        WakeUp(karma: 0);
        NewPlayer.Listen(_driver, TutorialStepType.GameOver);
        float health = Hero.MaxHp;
        if (isByKeys)
            _driver.Press(Key.Enter);
        OpenShop();
        Assert.Equal([false, false, true, false, false], Shop.slots.Select(slot => slot.Object.IsOn));
        Shop.popup.GoBack();
        if (!isByKeys)
            _driver.Click(Shop.reincarnateButton);
        Assert.True(Shop.popup.IsOpen);
        // Whoever has keys finds the frame around it.
        for (int touch = 0; touch < 2; touch++)
            Touch(Shop.slots[2]);
        _driver.Run(0.8f);
        Touch(Shop.reincarnateButton);
        _driver.StepUntil(() => !Shop.popup.IsOpen, maxSeconds: 2);
        NewPlayer.Listen(_driver, TutorialStepType.KarmaShopReturn);
        // The server remembers it. It would have come along without a line as well.
        _driver.StepUntil(
            () => Save.Server.permanentLevels.Exists(known => known is { type: KarmaShopStatType.Hp, level: 1 }),
            maxSeconds: 5
        );
        GoOut();
        Assert.Equal(health * 1.2f, Hero.MaxHp);

        void Touch(Component element)
        {
            if (!isByKeys)
                _driver.Click(element);
            else
                _driver.Press(Key.Enter);
            _driver.Run(0.1f);
        }
    }

    /// <summary>He has read on with it until her counter came.</summary>
    [Theory]
    [InlineData(6, true)]
    [InlineData(0, false)]
    public void A_key_leaves_only_when_he_can_buy_nothing(int karma, bool stays)
    {
        Sell(KarmaShopStatType.Hp);
        WakeUp(karma);
        _driver.Press(Key.Enter);
        OpenShop();
        _driver.Press(Key.Enter);
        _driver.Run(0.5f);
        Assert.Equal((stays, (float)karma), (Shop.popup.IsOpen, Karma.CurrentKarmaPoints));
    }

    /// <summary>New goods would take the old ones away.</summary>
    [Theory]
    [InlineData(540, 960)]
    [InlineData(1024, 768)]
    [InlineData(1280, 720)]
    public void Keys_go_from_one_good_to_the_next_and_down_to_new_ones(int width, int height)
    {
        _driver.Game.Screens.Window = new CanvasFit(width, height).Window;
        GoOut();
        WakeUp(karma: 6);
        _driver.Press(Key.Enter);
        OpenShop();
        KeyCursor.Instance.Offer(Shop.slots[0].buyButton);
        foreach (
            (Key key, Button at) in new[]
            {
                (Key.Enter, Shop.slots[0].buyButton),
                (Key.D, Shop.slots[1].buyButton),
                (Key.A, Shop.slots[0].buyButton),
                (Key.S, Shop.rerollAdFreeButton),
            }
        )
        {
            _driver.Press(key);
            _driver.Run(0.8f);
            Assert.Equal((key, at), (key, KeyCursor.Instance.At));
        }
    }

    [Fact]
    public void Who_touches_her_counter_speaks_to_Hazel_and_she_answers_also_when_she_has_nothing_left()
    {
        Save.Server.deathTutorialStarted = true;
        WakeUp(karma: 0);
        NewPlayer.Listen(_driver, TutorialStepType.GameOver);
        _driver.Run(1);
        Walk(Key.A, Key.A, Key.W, Key.W, Key.W);
        NewPlayer.Listen(_driver, TutorialStepType.KarmaShop);
        _driver.StepUntil(() => Shop.popup is { IsOpen: true, canvasGroup.isLocked: false }, maxSeconds: 3);
        _driver.Run(0.1f);
        for (int touch = 0; touch < 2; touch++)
        {
            _driver.Click(Shop.slots[2]);
            _driver.Run(0.8f);
        }
        _driver.Click(Shop.reincarnateButton);
        NewPlayer.Listen(_driver, TutorialStepType.KarmaShopReturn);
        _driver.Run(1);
        Walk(Key.W);
        Assert.Equal(
            (false, "문 열렸어. 또 이기고 와."),
            (Shop.popup.IsOpen, _driver.Find<SpeechBubbleUI>().messageText.Value)
        );
    }

    [Fact]
    public void Whoever_is_cut_short_while_Hazel_speaks_can_speak_to_her_again()
    {
        TutorialManager lessons = _driver.Find<TutorialManager>();
        Save.Server.deathTutorialStarted = true;
        WakeUp(karma: 0);
        NewPlayer.Listen(_driver, TutorialStepType.GameOver);
        _driver.Run(1);
        Walk(Key.W, Key.W, Key.W, Key.A);
        Assert.Equal(TutorialStepType.KarmaShop, lessons.CurrentStep);
        lessons.StopTutorialSequence();
        _driver.Run(0.5f);
        Assert.False(Shop.popup.IsOpen);
        Walk(Key.A);
        NewPlayer.Listen(_driver, TutorialStepType.KarmaShop);
        _driver.StepUntil(() => Shop.popup.IsOpen, maxSeconds: 2);
    }

    [Fact]
    public void Nobody_is_kept_by_a_counter_without_a_gift()
    {
        Save.Server.deathTutorialStarted = true;
        Sell();
        WakeUp(karma: 0);
        NewPlayer.Listen(_driver, TutorialStepType.GameOver);
        OpenShop();
        _driver.Click(Shop.reincarnateButton);
        _driver.StepUntil(() => !Shop.popup.IsOpen, maxSeconds: 2);
        Assert.False(IsPortalOpen);
        NewPlayer.Listen(_driver, TutorialStepType.KarmaShopReturn);
        Assert.True(IsPortalOpen);
    }

    [Fact]
    public void A_bought_blessing_is_told_and_the_altar_of_the_camp_offers_it_first()
    {
        GoOut();
        BlessUnlockShopEntry sold = Karma.shopCatalog.blessUnlocks[0];
        Karma.shopCatalog = new() { blessUnlocks = [sold] };
        WakeUp(karma: 2);
        OpenShop();
        List<Bless> locked = Karma.Locked.Of(BlessUnlockTier.Tier2);
        _driver.Server.IsCut = true;
        _driver.Click(Shop.slots[0]);
        _driver.Run(0.2f);
        // It still turns.
        _driver.Click(Shop.purchaseButton);
        Assert.Equal(2, Karma.CurrentKarmaPoints);
        _driver.Run(0.3f);
        _driver.Click(Shop.purchaseButton);
        Bless opened = Assert.Single(locked, KarmaManager.IsBlessingUnlocked);
        Assert.Equal((0f, false), (Karma.CurrentKarmaPoints, opened.unlockTier == BlessUnlockTier.Tier3));
        Assert.Same(opened.itemIcon, _driver.Find<BlessingUnlockBannerUI>().blessingIconImage?.picture);
        _driver.Server.IsCut = false;
        _driver.StepUntil(
            () => DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Count == 0,
            maxSeconds: 120
        );
        Assert.Contains(
            opened.itemID,
            _driver.Ask(stop => BackendClients.Bless.GetUnlocksAsync(forceRefresh: true, stop)).unlockedBlessItemIds
        );
        Run.ProceedCampToLobby();
        _driver.StepUntil(
            () => Run.CurrentRoom?.roomData?.roomType == RoomType.Lobby && !Run.InGamePlayPauseCheck(),
            maxSeconds: 10
        );
        // The altar has it by now, and nobody else offers what lies there.
        Assert.True(BlessManager.Instance.Offers.IsBlessingExcludedForRun(opened.itemID));
        BlessManager.Instance.Offers.Clear();
        Assert.Same(opened, _driver.Find<BlessingAltarController>().DetermineBlessing(out _, out _));
    }

    /// <summary>One of them is nothing that altars give a newcomer, and another one was opened before.</summary>
    [Fact]
    public void Whatever_was_paid_for_waits_at_the_statue_until_it_is_taken()
    {
        Bless[] paid = [_driver.Content.Get<Bless>("thunderbolt"), _driver.Content.Get<Bless>("joker")];
        Bless opened = _driver.Content.Get<Bless>("ignition");
        GoOut();
        // Nobody opens so many any sooner, and the server knows it.
        _driver.Run(6);
        Karma.Locked.Open(opened);
        Save.CampPriorities.AddOpened(opened.itemID);
        Save.Server.discoveredBlessingItemIds.AddRange(
            Karma
                .Locked.Of(BlessUnlockTier.Tier2)
                .Concat(Karma.Locked.Of(BlessUnlockTier.Tier3))
                .Except(paid)
                .Select(other => other.itemID)
        );
        WakeUp(karma: 5);
        foreach (BlessUnlockShopEntry sold in Karma.shopCatalog.blessUnlocks)
            Karma.TryBuyBlessUnlockAsync(KarmaManager.GetBlessUnlockCatalogKey(sold), priceOverride: -1);
        Assert.Equal((0f, true), (Karma.CurrentKarmaPoints, FirstRuns.AreNext));
        _driver.Dispose();
        _driver = Start();
        // What the last banner named comes first.
        foreach (string name in new[] { "joker", "thunderbolt" })
        {
            GoToLobby();
            TakeFromStatue();
            Assert.Contains(
                _driver.Content.Get<Bless>(name),
                Hero.currentPlayerBlesses.MyArtifacts.Values.Select(taken => taken.BaseData)
            );
            BeginRun();
            WakeUp(karma: 0);
        }
        Assert.Empty(Save.CampPriorities.Waiting);
    }

    [Fact]
    public void Goods_for_the_run_lie_in_his_hands_when_it_begins()
    {
        GoOut();
        // Nobody wins so much karma any sooner, and the server knows it.
        _driver.Run(6);
        WakeUp(karma: 20);
        int curses = BingoManager.Instance.GetCursedSlots().Count(isCursed => isCursed);
        foreach (KarmaShopConsumableType type in Enum.GetValues<KarmaShopConsumableType>())
            Karma.TryBuyConsumableAsync(type, 3, priceOverride: 1);
        Assert.Equal(13, Karma.CurrentKarmaPoints);
        Assert.Equal(
            (3, 3),
            (ItemManager.Instance.GetItemCount(ItemIDType.EquipmentTicketNormal), Save.Server.starSeed)
        );
        Bought.karmaShopPendingResonanceStones = 0;
        GoOut();
        Assert.Equal(
            (5 + 3, 3 + 3, 10 + 3),
            (ItemManager.Instance.Gold, ItemManager.Instance.Keys, ItemManager.Instance.Pickaxes)
        );
        Assert.Equal((3, 0), (curses, BingoManager.Instance.GetCursedSlots().Count(isCursed => isCursed)));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_cant_be_handed_over_isnt_paid(bool throws)
    {
        WakeUp(karma: 3);
        bool HandOver() => throws ? throw new InvalidOperationException("The shelf is empty.") : false;
        if (throws)
            Assert.Throws<InvalidOperationException>(() => Karma.Trade.TryBuy(2, HandOver));
        else
            Assert.False(Karma.Trade.TryBuy(2, HandOver));
        Assert.Equal((3f, 3f), (Karma.CurrentKarmaPoints, Save.ActiveRun.runtimeKarmaPoints));
    }

    [Fact]
    public void The_shield_is_measured_without_cards_and_only_a_load_mends_it()
    {
        Bought.karmaShopPermShield = 2;
        Karma.LoadFromRuntime(Hero);
        int whole = (int)MathF.Round(Hero.MaxHp * 0.4f);
        Assert.Equal(whole, Hero.CurrentShield);
        Hero.HealthSystem.SetCurrentHealth(Hero.CurrentHp, whole - 10);
        Karma.ReapplySessionShield(Hero, refillLayersToTarget: false);
        Assert.Equal((whole - 10, whole), (Hero.CurrentShield, Karma.GetKarmaShieldContributionForSave()));
        Karma.LoadFromRuntime(Hero);
        _driver.Run(0.1f);
        Assert.Equal(whole, Hero.CurrentShield);
        Save.Progress.gameMode = GameModeType.GoldenGhoul;
        Karma.LoadFromRuntime(Hero);
        Assert.Equal(
            (0, 0, 2),
            (Hero.CurrentShield, Karma.GetShopPermanentLevel(KarmaShopStatType.Shield), Bought.karmaShopPermShield)
        );
    }

    [Fact]
    public void A_shield_that_he_won_in_the_run_is_still_there_after_a_load()
    {
        GoOut();
        Bought.karmaShopPermShield = 2;
        Karma.LoadFromRuntime(Hero);
        int bought = Hero.CurrentShield;
        Hero.HealthSystem.SetCurrentHealth(Hero.CurrentHp, bought + 50);
        Assert.Equal(50, Save.Runtime.player1.shield);
        Run.HydrateAndPlace(
            Hero,
            new((int)Run.currentPlayerType, new(Hero.Object.Position, 0), ""),
            preserveCombatVitals: false
        );
        _driver.Run(0.1f);
        Assert.Equal((bought + 50, bought), (Hero.CurrentShield, Karma.GetKarmaShieldContributionForSave()));
    }

    [Theory, InlineData(0), InlineData(1)]
    public void What_waits_on_the_server_comes_into_the_next_run_once(int lostAnswers)
    {
        GoOut();
        foreach (string type in new[] { "Gold", "StarSeed" })
            _driver.Ask(stop =>
                BackendClients.Wallet.AppendPendingGrantAsync(
                    new()
                    {
                        grantType = type,
                        quantity = 7,
                        grantId = $"gift of {type}",
                    },
                    stop
                )
            );
        int seeds = Save.Server.starSeed;
        // Whoever has just asked doesn't ask again.
        KarmaManager.ClearAccountScopedCache();
        (_driver.Server.Troubled, _driver.Server.LostAnswers) = (["walletConsumePendingGrants"], lostAnswers);
        for (int run = 0; run < 2; run++)
        {
            WakeUp(karma: 0);
            GoOut();
            _driver.Run(1);
            // A lost answer is waited for, before it is asked for again.
            if (lostAnswers > 0 && run == 0)
                _driver.StepUntil(() => Save.Server.starSeed > seeds, maxSeconds: 30);
            Assert.Equal((run == 0 ? 5 + 7 : 5, seeds + 7), (ItemManager.Instance.Gold, Save.Server.starSeed));
        }
    }

    [Fact]
    public void An_old_answer_undoes_nothing_that_was_confirmed_since_it_was_asked()
    {
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        Save.Server.chocolate = 3;
        RewardSettlement.MarkExact(RewardSettlement.PersistentBarrierKey("chocolate"));
        var answer = new WalletPersistentStateResponse
        {
            ok = true,
            chocolate = 1,
            eventCoin = 5,
        };
        Assert.True(KarmaShopRecords.TryTake(answer, asked));
        Assert.Equal((3, 5), (Save.Server.chocolate, Save.Server.eventCoin));
    }

    GameDriver Start()
    {
        GameDriver driver = GameDriver.Start("1.Game", files: _files);
        driver.SignIn();
        driver.StepUntil(() => !Run.InGamePlayPauseCheck(), maxSeconds: 10);
        return driver;
    }

    bool IsPortalOpen => _driver.Find<KarmaShopPortal>() is { IsOpen: true };

    /// <summary>Nothing else lies on the counter.</summary>
    static void Sell(params KarmaShopStatType[] stats) =>
        Karma.shopCatalog = new()
        {
            statUpgrades = [.. Karma.shopCatalog.statUpgrades.Where(sold => stats.Contains(sold.type))],
        };

    void WakeUp(int karma)
    {
        Save.Runtime.karmaLevelPoints = karma;
        Run.Waking.Come(hasFallen: false);
        _driver.StepUntil(() => !Run.InGamePlayPauseCheck(), maxSeconds: 10);
    }

    void OpenShop()
    {
        PopupCanvasManager.Instance.OpenKarmaShop();
        _driver.StepUntil(() => Shop.popup is { IsOpen: true, canvasGroup.isLocked: false }, maxSeconds: 3);
        _driver.Run(0.1f);
    }

    void Walk(params Key[] steps)
    {
        foreach (Key step in steps)
        {
            _driver.Press(step);
            _driver.Run(0.4f);
        }
    }

    void GoOut()
    {
        GoToLobby();
        BeginRun();
    }

    void GoToLobby()
    {
        Run.ProceedCampToLobby();
        _driver.StepUntil(
            () => Run.CurrentRoom?.roomData?.roomType == RoomType.Lobby && !Run.InGamePlayPauseCheck(),
            maxSeconds: 10
        );
    }

    void TakeFromStatue()
    {
        BlessingAltarController statue = _driver.Find<BlessingAltarController>();
        _driver.StepUntil(() => statue.IsInteractable, maxSeconds: 5);
        statue.Interact(Hero);
        BlessBingoPopup board = Popups.Get<BlessBingoPopup>();
        _driver.StepUntil(() => board is { IsOpen: true, SourceBlessSlot.Object.IsActive: true }, maxSeconds: 5);
        _driver.Run(0.6f);
        _driver.Drag(board.SourceBlessSlot, board.CurrentBoard.slots[0], restSeconds: 0.3f);
        _driver.Click(board.ConfirmButton);
        _driver.StepUntil(() => !board.IsOpen, maxSeconds: 5);
    }

    void BeginRun()
    {
        Run.OnStageClear();
        _driver.StepUntil(
            () => Run.CurrentState == GameManager.GameState.InRun && !Run.InGamePlayPauseCheck(),
            maxSeconds: 15
        );
    }
}
