/*
 * Plays the way from karma points to a chosen card in a running stage. AddKarmaProgress raises the
 * level, Choices remembers the levels that are owed and opens KarmaSelectUI when play allows it,
 * Offers draws the cards, and Cards holds what was taken. Offers and owed levels live in the
 * active run of the save, so a closed game can go on with them. Answer presses the keys as a
 * player would, and the other tests look at which cards the draw may contain.
 */
using Engine;
using Xunit;

/// <summary>From the level to the card, in a stage that is played.</summary>
public sealed class KarmaChoicesTests : IDisposable
{
    /// <summary>
    /// Held outside of the driver, so that a second game can read what the first one saved.
    /// </summary>
    readonly ForgetfulFiles _files = new();
    readonly GameDriver _driver;

    public KarmaChoicesTests()
    {
        _driver = GameDriver.Start("stage", files: _files);
        _driver.WaitForRoom();
        Ways.KnowCards();
    }

    static GameManager Play => GameManager.Instance;
    static KarmaManager Karma => KarmaManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static KarmaSelectUI Screen => Popups.Get<KarmaSelectUI>();

    static string Shown => string.Join(" ", Screen.choiceController.ActiveCards.Select(card => card.Data.id));

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Each_level_brings_one_choice_and_the_lowest_comes_first()
    {
        bool HasBanner() => _driver.Find<KarmaInfoPopupUI>(alsoInactive: true) is { Object.IsActive: true };
        // The first level needs 10 points and the second 15, so one call reaches both. Level 1 is
        // asked at once, and level 2 waits among the owed ones.
        Karma.AddKarmaProgress(10 + 15, save: true, emitEvent: true);
        _driver.Step();
        Assert.Equal(
            (2, true, "2"),
            (Karma.Gauge.Level, Karma.Choices.IsAsking, string.Join(" ", Save.ActiveRun.owedKarmaChoiceLevels))
        );
        KarmaOfferSnapshotData first = Assert.Single(Save.ActiveRun.karmaOfferSnapshots);
        Assert.Equal((1, 6, false), (first.karmaLevel, first.cards.Count, first.IsResolved));
        Answer(_driver);
        // Enter without moving takes the card with index 1, the one that is selected when the
        // screen opens.
        Assert.Equal((1, true), (first.selectedIndex, Karma.Cards.Gains.SetEquals([first.cards[1].positiveEffectId])));
        // The curse lasts two floors more than the card's grade, but three at least: grade 1 gives
        // 3, grade 2 gives 4.
        Assert.Equal(Math.Max(3, first.cards[1].grade + 2), Save.Runtime.acquiredKarmaCards[0].negativeDurationFloors);

        _driver.StepUntil(() => Save.ActiveRun.karmaOfferSnapshots is [_, { karmaLevel: 2 }], 2);
        Assert.True(HasBanner());
        // Passing the cards also settles the level. The offer is kept as skipped, no gain is added
        // and the pause ends.
        Answer(_driver, isSkipped: true);
        _driver.StepUntil(() => !Karma.Choices.IsAsking, 2);
        Assert.Equal(
            (true, false, 1),
            (
                Save.ActiveRun.karmaOfferSnapshots[1].selectionSkipped,
                Play.InGamePlayPauseCheck(),
                Karma.Cards.Gains.Count
            )
        );
        // A level that was settled must not be asked again, so after five seconds there are still
        // two offers, and the banner is gone.
        _driver.Run(5);
        Assert.Equal(
            (false, false, 2),
            (HasBanner(), Karma.Choices.IsAsking, Save.ActiveRun.karmaOfferSnapshots.Count)
        );
    }

    [Fact]
    public void A_game_that_is_closed_shows_the_same_cards_again_and_asks_no_level_twice()
    {
        Karma.AddKarmaProgress(10, save: true, emitEvent: true);
        Answer(_driver);
        _driver.StepUntil(() => !Karma.Choices.IsAsking, 2);
        // 15 and 20 points reach levels 2 and 3. The game is closed while the cards of level 2 are
        // open and level 3 is still owed.
        Karma.AddKarmaProgress(15 + 20, save: true, emitEvent: true);
        _driver.StepUntil(() => Karma.Choices.IsAsking, 1);
        string shown = Shown,
            hash = Save.ActiveRun.karmaOfferSnapshots[1].cardsHash;
        // These include the card of level 1. Equal values after the restart mean that it was
        // neither lost nor applied twice.
        float attack = Play.ActivePlayer.AttributeSystem.GetCalculateStat(StatType.Attack),
            health = Play.ActivePlayer.MaxHp;
        // The second game starts from the same files, so writes that are still under way must end
        // first.
        _driver.FinishSaving();

        using GameDriver again = GameDriver.Start("ground", files: _files);
        // The save is loaded before anything else, because the hero, the stage and the room are
        // all set up from it.
        Save.InitializeFromLocal();
        Play.SyncPlayerTypeFromSave();
        Play.SetState(GameManager.GameState.InRun);
        StageManager.Instance.BuildFromSave();
        Play.StartSavedRoom();
        again.StepUntil(() => Karma.Choices.IsAsking, 2);
        // The offer was saved when it was drawn, so the same cards come back in the same order and
        // aren't drawn anew.
        Assert.Equal((shown, hash), (Shown, Save.ActiveRun.karmaOfferSnapshots[1].cardsHash));
        Assert.Equal(
            (attack, health),
            (Play.ActivePlayer.AttributeSystem.GetCalculateStat(StatType.Attack), Play.ActivePlayer.MaxHp)
        );
        // Levels 2 and 3 are answered one after the other. With level 1 that makes three offers
        // and three gains, each level once.
        for (int level = 2; level <= 3; level++)
            Answer(again);
        again.Run(2);
        Assert.Equal(
            ("1 2 3", 3, false),
            (
                string.Join(" ", Save.ActiveRun.karmaOfferSnapshots.Select(offer => offer.karmaLevel)),
                Karma.Cards.Gains.Count,
                Karma.Choices.IsAsking
            )
        );
    }

    [Theory]
    [InlineData("door")]
    [InlineData("fallen")]
    public void Cards_wait_until_play_allows_them(string reason)
    {
        HealthSystem health = Play.ActivePlayer.HealthSystem;
        int full = health.CurrentHp;
        Play.onTransition = reason == "door";
        Karma.Choices.Owe(1);
        if (reason == "fallen")
            health.SetCurrentHealth(0, 0, 0);
        // Resume is called while the hero is in a transition or has no health. The choice must
        // stay owed and not be dropped.
        Karma.Choices.Resume();
        _driver.Run(1);
        Assert.False(Karma.Choices.IsAsking);
        // Both obstacles are taken away, whichever was set. The cards then open by themselves,
        // without a second Resume.
        Play.onTransition = false;
        health.SetCurrentHealth(full, 0, 0);
        _driver.Run(0.1f);
        Assert.True(Karma.Choices.IsAsking);
    }

    [Fact]
    public void The_last_boss_gives_the_level_but_no_cards()
    {
        // The next floor is 9, where the last boss waits. There the level still rises, but no
        // choice is even noted as owed.
        Save.Progress.currentFloorInStage = 8;
        Play.MoveToNextFloor();
        _driver.StepUntil(() => !Play.onTransition, 10);
        Karma.AddKarmaProgress(10, save: true, emitEvent: true);
        _driver.Run(1);
        Assert.Equal(
            (1, false, 0),
            (Karma.Gauge.Level, Karma.Choices.IsAsking, Save.ActiveRun.owedKarmaChoiceLevels.Count)
        );
    }

    /// <summary>He wins them just before the gate, and no cards open while he walks.</summary>
    [Fact]
    public void Whoever_walks_straight_on_to_the_last_boss_gets_his_cards_at_the_gate()
    {
        Save.Progress.currentFloorInStage = 8;
        // With the foes gone the hero can walk to the gate undisturbed.
        foreach (Enemy foe in Play.CurrentRoom.SpawnedEnemies.ToArray())
            foe.HealthSystem.ForceKill();
        _driver.Run(4);
        Grid gate = Play.CurrentRoom.portals.First(static way => way.Type == PortalType.ToNextFloor).ThisGrid;
        GoThere();
        // One tile before the gate he wins a level. If the walk simply went on, he would be on
        // floor 9 before the cards could open.
        _driver.StepUntil(() => GridRepository.Instance.GetManhattanDistance(Play.ActivePlayer.ThisGrid, gate) == 1, 9);
        Karma.AddKarmaProgress(10, save: true, emitEvent: true);
        Answer(_driver);
        // The floor is still 8, so the cards were answered before he went through.
        Assert.Equal((8, 1), (Save.CurrentFloorInStage, Karma.Cards.Gains.Count));
        // The gate has named the altar that he leaves behind.
        _driver.Run(3);
        // The choice has ended his walk, so a second tap is needed to pass the gate.
        GoThere();
        _driver.StepUntil(static () => Save.CurrentFloorInStage == 9, 5);

        void GoThere() =>
            _driver.Tap(_driver.Game.Drawing.Camera.ToCanvas(new(gate.x, gate.y)), finger: InputEvent.Mouse);
    }

    /// <summary>Each value has a sign of its own.</summary>
    [Fact]
    public void No_card_of_the_first_stage_gives_what_it_takes()
    {
        Assert.True(StageManager.Instance.TryGetActiveKarmaNegativePool(out List<KarmaCardEffect> prices));
        // Guards the check below, which would pass for nothing with an empty pool.
        Assert.True(prices.Count > 20);
        for (PlayerType hero = 0; hero < PlayerType.Total; hero++)
        {
            List<KarmaCardEffect> gains = StageManager.Instance.GetActiveKarmaPositivePool(hero);
            Assert.NotEmpty(gains);
            // A sign on both sides would let one card give and take the same value, as gains and
            // prices are paired freely.
            Assert.Empty(prices.Select(SignOf).Intersect(gains.Select(SignOf)));
        }
        for (int level = 1; level <= 8; level++)
            Assert.All(Karma.Offers.DrawOnce(level).cards, card =>
                Assert.Contains(prices, price => price.EffectId == card.negativeEffectId)
            );

        // Takes the name of the picture out of the card's text: what stands between the first
        // sprite= and the closing bracket after it. A card without a picture would fail here.
        static string SignOf(KarmaCardEffect card) => card.GetDescription().Split("sprite=")[1].Split('>')[0];
    }

    /// <summary>When its own cards run out, offers shrink, or all other cards come.</summary>
    [Theory]
    [InlineData(10)]
    [InlineData(20)]
    [InlineData(30)]
    [InlineData(40)]
    public void Each_return_to_the_first_places_has_enough_cards_of_its_own_for_a_long_run(int stage)
    {
        Save.ActiveRun.campaignRoute.stageIndex = stage;
        Assert.True(StageManager.Instance.TryGetActiveKarmaNegativePool(out List<KarmaCardEffect> prices));
        List<KarmaCardEffect> gains = StageManager.Instance.GetActiveKarmaPositivePool(PlayerType.Warrior);
        // Twelve levels are drawn in a row and the first card of each is taken, so the pools
        // shrink as they would in a run. Each offer must still have six cards from the stage's own
        // pools.
        for (int level = 1; level <= 12; level++)
        {
            KarmaOfferSnapshotData? offer = Karma.Offers.DrawOnce(level);
            Assert.Equal((level, 6), (level, offer?.cards.Count));
            Assert.All(offer!.cards, card =>
            {
                Assert.Contains(gains, gain => gain.EffectId == card.positiveEffectId);
                Assert.Contains(prices, price => price.EffectId == card.negativeEffectId);
            });
            KarmaOfferCardSnapshotData taken = offer.cards[0];
            // Only the save learns of the card. Its effects aren't applied, since the draw is all
            // that counts here.
            Save.Runtime.acquiredKarmaCards.Add(
                new()
                {
                    positiveId = taken.positiveEffectId,
                    negativeId = taken.negativeEffectId,
                    negativeDurationFloors = taken.negativeDurationFloors,
                }
            );
        }
    }

    [Theory]
    [InlineData(BlessSourceTag.Area, "PositiveArea", "big-bang")]
    [InlineData(BlessSourceTag.Bullet, "PositiveProjectile", "boomerang")]
    [InlineData(BlessSourceTag.Summon, "PositiveSummon", "beehive")]
    [InlineData(BlessSourceTag.Stack, "PositiveStack", "glass-tome")]
    [InlineData(BlessSourceTag.Status, "PositiveDebuff", "ignition")]
    public void Nobody_pays_to_strengthen_what_he_has_not(BlessSourceTag kind, string cards, string blessing)
    {
        // The first stage has a few cards of its own.
        Save.ActiveRun.campaignRoute.stageIndex = 1;
        PlayerType[] heroes = [.. Enumerable.Range(0, (int)PlayerType.Total).Select(hero => (PlayerType)hero)];
        // A hero sees cards for a kind of attack exactly when he has that kind from the start.
        foreach (PlayerType hero in heroes)
            Assert.Equal((hero, HeroRecords.Has(hero, kind)), (hero, AreOffered(hero)));
        PlayerType without = heroes.First(hero => !HeroRecords.Has(hero, kind));
        var won = new BlessInstance(_driver.Content.Get<Bless>(blessing), 1);
        Play.ActivePlayer.currentPlayerBlesses.AddBlessing(won);
        // A blessing of the kind is enough to open its cards to a hero without it. It is removed
        // again, so that it can't answer for the check that follows.
        Assert.True(AreOffered(without));
        Play.ActivePlayer.currentPlayerBlesses.RemoveBlessing(won.InstanceID);
        Karma.GetEffectById("KarmaPositiveMeleeToAoEDamageEffect_G3").Apply(Play.ActivePlayer);
        // This card turns melee hits into area damage, so it opens the area cards and no others.
        Assert.Equal(kind == BlessSourceTag.Area, AreOffered(without));

        bool AreOffered(PlayerType hero)
        {
            Play.currentPlayerType = hero;
            // Each call draws levels 1 to 30 anew for another hero, so the offers of the call
            // before must go first.
            Save.ActiveRun.karmaOfferSnapshots.Clear();
            KarmaOfferSnapshotData[] offers = [.. Enumerable.Range(1, 30).Select(Karma.Offers.DrawOnce)];
            Assert.All(offers, offer => Assert.Equal(6, offer.cards.Count));
            // Thirty offers of six make 180 cards, so a kind that may come is hardly missed by
            // chance. It is told by a part of the effect's id.
            return offers.Any(offer => offer.cards.Exists(card => card.positiveEffectId.Contains(cards)));
        }
    }

    [Fact]
    public void A_card_that_adds_to_the_gold_counts_what_still_flies_to_the_hero()
    {
        OfferOnly((KarmaPositiveEffect)Karma.GetEffectById("KarmaPositiveGrantGoldMultiplierEffect_G2"));
        Save.Runtime.inventory.gold = 20;
        CurrencyItem coin = (CurrencyItem)_driver.Content.Get<Item>("GoldCoin");
        // The coins are dropped but not yet counted in the purse when the card is taken.
        for (int i = 0; i < 10; i++)
            ItemEntity.Drop(coin, Play.CurrentRoom, new(Play.ActivePlayer.Object.Position, 0), $"coin {i}");
        Karma.AddKarmaProgress(10, save: true, emitEvent: true);
        Answer(_driver);
        // The card adds half of the gold. 20 and ten coins make 20 + 10 * gold, and one and a half
        // times that is 30 + 15 * gold. Without the flying coins the bonus would be just 10.
        Assert.Equal(30 + 15 * coin.gold, Save.Runtime.inventory.gold);
    }

    /// <summary>The broken card is undone, and the player may choose again.</summary>
    [Fact]
    public void Cards_come_back_when_the_chosen_one_fails()
    {
        OfferOnly(new TakenCardsTests.BrokenGain { effectId = "broken" });
        Karma.AddKarmaProgress(10, save: true, emitEvent: true);
        Answer(_driver);
        // Right after the failure no gain is held and the offer is still open, so the level isn't
        // lost.
        Assert.Equal((0, false), (Karma.Cards.Gains.Count, Save.ActiveRun.karmaOfferSnapshots[0].IsResolved));
        _driver.Run(1.5f);
        Assert.True(Karma.Choices.IsAsking);
        Assert.Contains("could not be taken", Assert.Single(_driver.Log.Errors));
        _driver.Log.Errors.Clear();
    }

    /// <summary>What the stage would offer is offered no longer.</summary>
    static void OfferOnly(KarmaPositiveEffect gain)
    {
        // The new catalog has one group with this gain alone, so each card drawn from it must
        // carry it. The other gains move to the retired ones, and the prices stay.
        KarmaCardCatalog usual = Karma.cardCatalog;
        Karma.cardCatalog = new()
        {
            groups = [new() { positives = [gain], negatives = usual.GetAllNegatives() }],
            retiredPositives = [.. usual.GetAllPositives().Where(other => other != gain)],
            normalProfile = usual.normalProfile,
        };
    }

    /// <summary>Takes the card in the middle, or the way past the cards.</summary>
    static void Answer(GameDriver driver, bool isSkipped = false)
    {
        // The screen opens with its cards and footer locked. A key pressed before both are free
        // would be lost, so this waits up to five seconds.
        driver.StepUntil(
            () => Karma.Choices.IsAsking && Screen is { canvasGroup.isLocked: false, footer.isLocked: false },
            5
        );
        // Three steps to the right lead from the selected card past the last one to the way out.
        // Each has 0.4 seconds to let the selection move.
        for (int steps = 0; steps < 3 && isSkipped; steps++)
        {
            driver.Press(Key.Right);
            driver.Run(0.4f);
        }
        driver.Press(Key.Enter);
        driver.Run(0.1f);
    }
}
