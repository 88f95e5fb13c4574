/*
 * Follows goods from the purchase in the camp to the place where they take effect: the altar, the
 * board, the hero's shield, the purse of the next run or the server. Most tests wake the hero with
 * a set amount of karma, buy through the shop or directly through the manager, and then walk on
 * with the steps of the camp. Several restart the game on the same files, to see what the save
 * brings back. Both what he holds now and what was saved are compared, since a good can be right
 * in one and wrong in the other.
 */
using OutGame.Backend;
using Xunit;

/// <summary>The goods that a hero takes into his next run, and what becomes of them there.</summary>
public sealed class KarmaGoodsTests : HazelsCamp
{
    [Fact]
    public void A_bought_blessing_is_told_and_the_altar_of_the_camp_offers_it_first()
    {
        GoOut();
        BlessUnlockShopEntry sold = Karma.shopCatalog.blessUnlocks[0];
        // With one good left in the catalog, the first slot is sure to hold it.
        Karma.shopCatalog = new() { blessUnlocks = [sold] };
        WakeUp(karma: 2);
        OpenShop();
        // Taken before the purchase, since the opened blessing is searched for among those that
        // were locked.
        List<Bless> locked = Karma.Locked.Of(BlessUnlockTier.Tier2);
        // The purchase has to succeed without the server, which hears of it only after the
        // connection is back.
        Driver.Server.IsCut = true;
        Driver.Click(Shop.slots[0]);
        Driver.Run(0.2f);
        // The button still turns around.
        Driver.Click(Shop.purchaseButton);
        // Both points are still there, so the early click bought nothing.
        Assert.Equal(2, Karma.CurrentKarmaPoints);
        Driver.Run(0.3f);
        Driver.Click(Shop.purchaseButton);
        // Exactly one of the formerly locked blessings is open now, and both points are spent.
        Bless opened = Assert.Single(locked, KarmaManager.IsBlessingUnlocked);
        Assert.Equal((0f, false), (Karma.CurrentKarmaPoints, opened.unlockTier == BlessUnlockTier.Tier3));
        Assert.Same(opened.itemIcon, Driver.Find<BlessingUnlockBannerUI>().blessingIconImage.picture);
        Driver.Server.IsCut = false;
        // Sends what has waited while the server was cut. The forced refresh then asks for the
        // server's own list, not for one kept here.
        Driver.TellAll();
        Assert.Contains(
            opened.itemID,
            Driver.Ask(stop => BackendClients.Bless.GetUnlocksAsync(forceRefresh: true, stop)).unlockedBlessItemIds
        );
        GoToLobby();
        // The altar has it by now, and nobody else offers what lies there.
        Assert.True(BlessManager.Instance.Offers.IsBlessingExcludedForRun(opened.itemID));
        // The check above shows that the altar's blessing is barred for the run. Cleared, the
        // altar can be asked once more and has to name the same one.
        BlessManager.Instance.Offers.Clear();
        Assert.Same(opened, Driver.Find<BlessingAltarController>().DetermineBlessing(out _, out _));
    }

    /// <summary>The altar of the camp would keep the others back from him.</summary>
    [Fact]
    public void What_this_hero_can_use_is_unlocked_before_the_rest()
    {
        WakeUp(karma: 5);
        Run.currentPlayerType = PlayerType.Archer;
        BlessUnlockShopEntry sold = Karma.shopCatalog.blessUnlocks.Find(static entry =>
            entry.randomUnlockFromTier == BlessUnlockTier.Tier2
        );
        List<Bless> locked = Karma.Locked.Candidates(sold),
            useful = locked.FindAll(static blessing => !BlessingOffers.IsInVain(blessing));
        // Needs at least one blessing of use and one without, or the choice between them would
        // prove nothing.
        Assert.InRange(useful.Count, 1, locked.Count - 1);
        // Only the last one of use is left.
        Save.Server.discoveredBlessingItemIds.AddRange(useful.Skip(1).Select(static other => other.itemID));
        Assert.True(Karma.Locked.TryBuy(sold, price: 1));
        // The one useful blessing was opened first, although others were open to choice.
        Assert.True(KarmaManager.IsBlessingUnlocked(useful[0]));
        // With nothing useful left the purchase still succeeds and opens one of the rest.
        Assert.True(Karma.Locked.TryBuy(sold, price: 1));
    }

    [Fact]
    public void Who_closes_the_game_before_he_lays_a_bought_blessing_is_asked_again()
    {
        WakeUp(karma: 1);
        Karma.TryBuyConsumableAsync(KarmaShopConsumableType.ResonanceStone, 1, priceOverride: 1);
        Run.ProceedCampToLobby();
        // The bought stone opens the board on arrival in the lobby. He leaves it unfinished.
        AwaitBoard();
        // Quitting takes some frames, so the game has to be stepped until the task is done.
        Task closed = Driver.Game.Application.Quit();
        Driver.StepUntil(() => closed.IsCompleted, maxSeconds: 5);
        Driver.Dispose();
        // Start of the camp would also wait for play, while here the board is expected to open by
        // itself.
        Driver = GameDriver.Start("1.Game", files: Disk);
        AwaitBoard();

        // The popup manager doesn't exist while the game is loading. The pattern is false then,
        // and the wait goes on.
        void AwaitBoard() =>
            Driver.StepUntil(
                static () => PopupCanvasManager.InstanceOrNone?.blessBingoPopupController is { view.IsOpen: true },
                maxSeconds: 15
            );
    }

    /// <summary>The restart takes it off the board.</summary>
    /// <param name="blessing">One that a boss has left, or that was paid for at Hazel's.</param>
    [Theory]
    [InlineData("ancient-mechanical-arm")]
    [InlineData("joker")]
    [InlineData("joker", true)]
    public void The_statue_offers_a_new_blessing_again_when_the_game_was_closed_in_the_camp(
        string blessing,
        bool isInMode = false
    )
    {
        Bless waiting = Driver.Content.Get<Bless>(blessing);
        Save.Server.unlockedBlessingItemIds.Add(waiting.itemID);
        Save.CampPriorities.Add([waiting.itemID]);
        // Boss blessings skip the order of payment. For the joker a second paid blessing is put in
        // before it, and the one paid for last has to be offered first.
        if (!waiting.IsBossBlessing)
        {
            // Paid for earlier, so it is offered later.
            int other = Driver.Content.Get<Bless>("thunderbolt").itemID;
            Save.Server.unlockedBlessingItemIds.Add(other);
            Save.CampPriorities.AddPaid(other);
            Save.CampPriorities.AddPaid(waiting.itemID);
        }
        GoToLobby();
        // The first round takes the blessing in the same game, the second after a restart. Both
        // have to offer the same one.
        for (int starts = 0; starts < 2; starts++)
        {
            if (starts > 0)
            {
                if (isInMode)
                {
                    // In this case the game is closed inside another mode. What he had prepared in
                    // the camp, blessings included, is put aside first, as the restart must lead
                    // back to it.
                    Run.Home.LeftBehind = Save.CreateHubPreparationSnapshot(includeBlessings: true);
                    StageEntry.Begin(GameModeType.GoldenGhoul);
                    Driver.StepUntil(() => Run.CurrentState == GameManager.GameState.InRun, maxSeconds: 15);
                }
                Driver.Dispose();
                Driver = Start();
            }
            // An empty board shows that the restart has taken the blessing back, so the statue
            // owes it again.
            Assert.Empty(Hero.currentPlayerBlesses.MyArtifacts);
            TakeFromStatue();
            Assert.Equal(waiting, Assert.Single(Hero.currentPlayerBlesses.MyArtifacts).Value.BaseData);
        }
    }

    /// <summary>It would come before newly unlocked ones in the next stay, and take them along.</summary>
    [Fact]
    public void A_usual_blessing_of_the_statue_does_not_wait_after_a_restart()
    {
        GoToLobby();
        TakeFromStatue();
        Driver.Dispose();
        Driver = Start();
        Assert.Empty(Save.CampPriorities.Waiting);
    }

    /// <summary>One of these blessings is never given to newcomers, and another was opened before.</summary>
    [Fact]
    public void Whatever_was_paid_for_waits_at_the_statue_until_it_is_taken()
    {
        Bless[] paid = [Driver.Content.Get<Bless>("thunderbolt"), Driver.Content.Get<Bless>("joker")];
        Bless opened = Driver.Content.Get<Bless>("ignition");
        GoOut();
        // The server refuses an account that has opened so many blessings any sooner.
        Driver.Run(6);
        Karma.Locked.Open(opened);
        Save.CampPriorities.AddOpened(opened.itemID);
        // Marks all other blessings of both tiers as known, so that the purchases below can open
        // only the two in paid.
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
        // The entries cost all five points together. The hero still counts as a newcomer here, so
        // the usual limits for newcomers would apply to what the statue offers.
        Assert.Equal((0f, true), (Karma.CurrentKarmaPoints, FirstRuns.AreNext));
        // The order of the paid blessings has to come from the save, not from memory.
        Driver.Dispose();
        Driver = Start();
        // What the last banner named comes first.
        foreach (string name in new[] { "joker", "thunderbolt" })
        {
            GoToLobby();
            TakeFromStatue();
            Assert.Contains(
                Driver.Content.Get<Bless>(name),
                Hero.currentPlayerBlesses.MyArtifacts.Values.Select(taken => taken.BaseData)
            );
            // The statue gives one blessing in each stay, so a run and a homecoming lie between
            // the two.
            BeginRun();
            WakeUp(karma: 0);
        }
        // Nothing waits any more, not even the blessing that was opened without being paid for.
        Assert.Empty(Save.CampPriorities.Waiting);
    }

    [Fact]
    public void Goods_for_the_run_lie_in_his_hands_when_it_begins()
    {
        GoOut();
        // The server refuses a run that has won so much karma any sooner.
        Driver.Run(6);
        WakeUp(karma: 20);
        // Counted before the purchases, which take curses away.
        int curses = BingoManager.Instance.GetCursedSlots().Count(isCursed => isCursed);
        foreach (KarmaShopConsumableType type in Enum.GetValues<KarmaShopConsumableType>())
            Karma.TryBuyConsumableAsync(type, 3, priceOverride: 1);
        // Seven points are gone, 20 - 13: the override is the price of a whole purchase, not of
        // each of its three pieces.
        Assert.Equal(13, Karma.CurrentKarmaPoints);
        // Tickets and star seeds are his at once, while gold, keys and pickaxes come with the next
        // run.
        Assert.Equal(
            (3, 3),
            (ItemManager.Instance.GetItemCount(ItemIDType.EquipmentTicketNormal), Save.Server.starSeed)
        );
        // A waiting stone would open the board in the lobby and hold up the way out.
        Bought.karmaShopPendingResonanceStones = 0;
        GoOut();
        // What a run begins with, plus the three of each that he bought.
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
        // Stands for both ways in which handing over can fail: a plain refusal and an exception,
        // which has to reach the caller.
        bool HandOver() => throws ? throw new InvalidOperationException("The shelf is empty.") : false;
        if (throws)
            Assert.Throws<InvalidOperationException>(() => Karma.Trade.TryBuy(2, HandOver, static () => { }));
        else
            Assert.False(Karma.Trade.TryBuy(2, HandOver, static () => { }));
        // The price of 2 is missing neither from the karma he holds nor from that of the saved
        // run.
        Assert.Equal((3f, 3f), (Karma.CurrentKarmaPoints, Save.ActiveRun.runtimeKarmaPoints));
    }

    [Fact]
    public void The_shield_is_measured_without_cards_and_only_a_load_mends_it()
    {
        Bought.karmaShopPermShield = 2;
        Karma.LoadFromRuntime(Hero);
        // Two levels give 40 percent of his full health: 40 points of shield at a health of 100.
        int whole = (int)MathF.Round(Hero.MaxHp * 0.4f);
        Assert.Equal(whole, Hero.CurrentShield);
        // Takes ten points off, as a blow would.
        Hero.HealthSystem.SetCurrentHealth(Hero.CurrentHp, whole - 10);
        // Without a refill the damage stays, but the share of the shop is still reported whole.
        Karma.ReapplySessionShield(Hero, refillLayersToTarget: false);
        Assert.Equal((whole - 10, whole), (Hero.CurrentShield, Karma.GetKarmaShieldContributionForSave()));
        Karma.LoadFromRuntime(Hero);
        Driver.Run(0.1f);
        Assert.Equal(whole, Hero.CurrentShield);
        // In this mode the bought levels count for nothing. The purchase itself stays in the
        // inventory, so it isn't lost for other runs.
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
        // Fifty points more than the shop gives him.
        Hero.HealthSystem.SetCurrentHealth(Hero.CurrentHp, bought + 50);
        // Only the part that he won is saved. The bought part is added again at each load and
        // would count twice if it were saved along with it.
        Assert.Equal(50, Save.Runtime.player1.shield);
        // Loads him where he stands. His present health and shield aren't kept, so what follows
        // comes from the save.
        Run.HydrateAndPlace(
            Hero,
            new((int)Run.currentPlayerType, new(Hero.Object.Position, 0), ""),
            preserveCombatVitals: false
        );
        Driver.Run(0.1f);
        Assert.Equal((bought + 50, bought), (Hero.CurrentShield, Karma.GetKarmaShieldContributionForSave()));
    }

    [Theory, InlineData(0), InlineData(1)]
    public void What_waits_on_the_server_comes_into_the_next_run_once(int lostAnswers)
    {
        GoOut();
        foreach (string type in new[] { "Gold", "StarSeed" })
            Driver.Ask(stop =>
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
        // Read after the gifts were sent and before a run has fetched them, so the later
        // difference is the gift alone.
        int seeds = Save.Server.starSeed;
        // Forgets that the server was just asked, or the next run wouldn't ask again.
        KarmaManager.ClearAccountScopedCache();
        (Driver.Server.Troubled, Driver.Server.LostAnswers) = (["walletConsumePendingGrants"], lostAnswers);
        // The first run brings the gifts, and the second must not bring them again, even if the
        // answer to the first request was lost.
        for (int run = 0; run < 2; run++)
        {
            WakeUp(karma: 0);
            GoOut();
            Driver.Run(1);
            // A lost answer is waited for, before it is asked for again.
            if (lostAnswers > 0 && run == 0)
                Driver.StepUntil(() => Save.Server.starSeed > seeds, maxSeconds: 30);
            // Gold belongs to a run: 5 + 7 = 12 in the first and 5 again in the second. Star seeds
            // stay with the account, so their sum is 7 higher in both.
            Assert.Equal((run == 0 ? 5 + 7 : 5, seeds + 7), (ItemManager.Instance.Gold, Save.Server.starSeed));
        }
    }

    [Fact]
    public void An_old_answer_undoes_nothing_that_was_confirmed_since_it_was_asked()
    {
        // Taken before the change below, so that the answer counts as asked for earlier than that.
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        Save.Server.chocolate = 3;
        // Marks the 3 as confirmed. An answer to an older question may no longer replace it.
        RewardSettlement.MarkExact(RewardSettlement.PersistentBarrierKey("chocolate"));
        var answer = new WalletPersistentStateResponse
        {
            ok = true,
            chocolate = 1,
            eventCoin = 5,
        };
        Assert.True(KarmaShopRecords.TryTake(answer, asked));
        // The answer is taken, but field by field: chocolate keeps the confirmed 3 against the
        // older 1, while eventCoin was not confirmed since and becomes 5.
        Assert.Equal((3, 5), (Save.Server.chocolate, Save.Server.eventCoin));
    }
}
