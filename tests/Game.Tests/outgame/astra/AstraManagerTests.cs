/*
 * Buys levels for the two astra stats and compares the hero, the local save and the server
 * afterwards. The constructor sets the seeds of a new account, builds the server from that
 * content, starts a driver, signs in and fetches the balances, in this order, so that a test
 * begins with 50,000 seeds. Tests then act through AstraManager or the popup, and the Buy helpers
 * let the driver run until a purchase has ended. The files and the server outlive a driver, so a
 * test can dispose of it and start another to act out a restart.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>Levels that are bought with star seeds, as the real server counts them.</summary>
public sealed class AstraManagerTests : IDisposable
{
    /// <summary>
    /// Ten HP levels must add 10 * 20 = 200 to MaxHp, and ten attack levels 10 to the attack.
    /// </summary>
    const int Seeds = 50_000,
        HealthOfALevel = 20,
        AttackOfALevel = 1;

    /// <summary>
    /// Handed to each driver that Start makes, so the second one of the restart test finds what the
    /// first one stored.
    /// </summary>
    readonly ForgetfulFiles _files = new();
    readonly OwnServer _server;
    GameDriver _driver;

    public AstraManagerTests()
    {
        Content content = SteadyContent.Read();
        content.Get<Economy>(Economy.ResourceName).newAccount["StarSeed"] = Seeds;
        _server = new(content: content);
        _driver = Start();
        _driver.SignIn();
        _driver.Ask(_ => UserCurrencyManager.Instance.SyncBalancesAsync(silent: true));
    }

    /// <summary>
    /// Looked up at each use, because a restart in the middle of a test would leave a stored
    /// instance behind.
    /// </summary>
    static AstraManager Astra => AstraManager.Instance;
    static ServerAuthorityData Save => SaveLoadDataManager.Instance.Server;

    public void Dispose()
    {
        _driver.Dispose();
        _server.Dispose();
    }

    [Fact]
    public void Ten_levels_of_both_stats_make_the_hero_stronger_and_bring_a_gift()
    {
        Player hero = _driver.Put<Player>("warrior", 2, 2);
        float health = hero.MaxHp,
            attack = hero.AttributeSystem.GetCalculateStat(StatType.Attack);
        int left = Seeds - Buy(AstraStatType.Attack, 10);
        Assert.False(Buy(AstraStatType.Attack));
        // A stat that has to wait costs 0, so a price of 0 doesn't mean that the level is free.
        Assert.Equal(0, Astra.GetUpgradeCost(AstraStatType.Attack));
        // The text says that the opposite stat must reach level 10, the ten that attack has just
        // reached.
        Assert.Equal("반대 스탯이 10레벨에 도달해야 합니다.", Astra.GetBlockedReason(AstraStatType.Attack));
        left -= Buy(AstraStatType.Hp, 10);
        Assert.Equal(left, Save.starSeed);
        Assert.Equal(health + 10 * HealthOfALevel, hero.MaxHp);
        Assert.Equal(attack + 10 * AttackOfALevel, hero.AttributeSystem.GetCalculateStat(StatType.Attack));
        // The next goal is counted per stat: level 20 of each, not a total of 20, which 10 + 10
        // has reached already.
        Assert.Equal((1, 20), (Astra.GetReachedStageIndex(), Astra.GetNextGoalDisplayLevel()));
        // The gift has to be seen before the next level.
        Assert.True(Astra.IsUpgradeBlockedByMilestoneGate());
        Assert.False(Buy(AstraStatType.Hp));
        Astra.AcknowledgeCurrentMilestoneGate();
        Assert.True(Buy(AstraStatType.Hp));
    }

    [Fact]
    public void Levels_that_were_bought_without_a_line_survive_a_restart_and_are_told_later()
    {
        float health = _driver.Put<Player>("warrior", 2, 2).MaxHp;
        _driver.Server.IsCut = true;
        int left = Seeds - Buy(AstraStatType.Attack, 10) - Buy(AstraStatType.Hp, 10);
        // The purchases have to be in the files before the driver goes, since the server hasn't
        // heard of them.
        _driver.FinishSaving();
        _driver.Dispose();
        _driver = Start();
        // The new driver has its own line, which must be cut before anything is read, so that the
        // levels can only come from the files.
        _driver.Server.IsCut = true;
        SaveLoadDataManager.Instance.InitializeFromLocal();
        BackgroundSignIn.Recognise();
        Assert.Equal(left, Save.starSeed);
        Assert.Equal(health + 10 * HealthOfALevel, _driver.Put<Player>("warrior", 2, 2).MaxHp);
        _driver.Server.IsCut = false;
        _driver.SignIn();
        _driver.TellAll();
        // Asks the server itself, as the save would show the same numbers even if nothing had been
        // told.
        AstraGetStateResponse told = _driver.Ask(BackendClients.Astra.GetStateAsync);
        Assert.Equal((10, 10, left), (told.attackLevel, told.hpLevel, told.starSeedBalance));
        Assert.Equal((10, 10, left), (Save.astraAttackLevel, Save.astraHpLevel, Save.starSeed));
    }

    [Fact]
    public void A_held_press_buys_until_the_other_stat_has_to_catch_up()
    {
        AstraPopupController plant = _driver.OpenPopup<AstraPopupUI>().controller;
        _driver.Run(1);
        // Three seconds are enough for more than ten levels, so it is the HP level of 0 that ends
        // the buying at 10.
        _driver.Tap(_driver.PlaceOf(plant.attack.gold), seconds: 3);
        Assert.Equal((10, 0), (Save.astraAttackLevel, Save.astraHpLevel));
    }

    /// <summary>
    /// Neither a key that the player still presses from the talk before nor a second tap of his finger buys anything.
    /// </summary>
    [Fact]
    public void Nobody_buys_before_he_can_have_read_the_price()
    {
        AstraPopupUI screen = Popups.Get<AstraPopupUI>();
        _driver.Press(Key.Enter);
        screen.Open();
        // Ten presses 0.15 seconds apart last 1.5 seconds, longer than the second after which the
        // Enter at the end of this test does buy.
        for (int presses = 0; presses < 10; presses++)
        {
            _driver.Press(Key.Enter);
            _driver.Run(0.15f);
        }
        Assert.Equal((true, Seeds), (screen.IsOpen, Save.starSeed));
        screen.Close();
        _driver.Run(1);
        screen.Open();
        _driver.Run(0.3f);
        AstraStatCardView card = screen.Object.GetInChildren<AstraStatCardView>();
        Button buy = card.Object.Find("gold").Get<Button>();
        _driver.Click(buy);
        Assert.Equal(Seeds, Save.starSeed);
        _driver.Run(0.3f);
        _driver.Press(Key.Down);
        _driver.Press(Key.Enter);
        _driver.Run(0.4f);
        Assert.Equal(Seeds, Save.starSeed);
        // The same key as before, but now after 0.4 seconds without a press.
        _driver.Press(Key.Enter);
        _driver.Run(0.1f);
        // Any loss of seeds proves a purchase; how many levels it was doesn't matter here.
        Assert.InRange(Save.starSeed, 0, Seeds - 1);
    }

    /// <summary>The device believed that the other stat had caught up.</summary>
    [Fact]
    public void A_refused_level_is_taken_back_with_its_price()
    {
        int left = Seeds - Buy(AstraStatType.Attack, 10);
        // The server has to know the ten paid levels first, or the refusal below could not lead
        // back to them.
        _driver.TellAll();
        // Only the device's save is changed. The manager now allows attack levels 11 and 12, while
        // the server still counts 0 HP levels and refuses.
        Save.astraHpLevel = 10;
        Save.astraAcknowledgedMilestoneTotalLevel = 20;
        // Their price isn't taken from left, because it has to come back.
        Buy(AstraStatType.Attack, 2);
        _driver.StepUntil(
            () => (Save.astraAttackLevel, Save.astraHpLevel, Save.starSeed) == (10, 0, left),
            maxSeconds: 60
        );
        Assert.Equal(Game.Of<Texts>().Get(Refusals.NotPaid), _driver.Message);
        // The same complaint may be logged several times, so repeated ones are counted once.
        Assert.Contains("refuses", Assert.Single(_driver.Log.Errors.Distinct()), StringComparison.Ordinal);
        _driver.Log.Errors.Clear();
        Assert.True(Buy(AstraStatType.Hp));
    }

    /// <summary>
    /// Attack 20 waits for HP 19 to reach 20. With 20 and 20 the total is 40, so a gift seen up to
    /// 20 blocks and one seen up to 40 doesn't. At 500 a stat is full, and with both at 500 the
    /// total is, which goes before the waiting gift.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0, AstraStatType.Attack, "")]
    [InlineData(9, 0, 0, AstraStatType.Attack, "")]
    [InlineData(20, 19, 20, AstraStatType.Attack, "astra_other_stat_required")]
    [InlineData(20, 20, 20, AstraStatType.Hp, "astra_milestone_pending")]
    [InlineData(20, 20, 40, AstraStatType.Hp, "")]
    [InlineData(500, 499, 980, AstraStatType.Attack, "astra_stat_level_max")]
    [InlineData(500, 500, 980, AstraStatType.Hp, "astra_total_level_max")]
    public void Each_level_has_its_reason_to_wait(int attack, int health, int seen, AstraStatType stat, string reason)
    {
        SetLevels(attack, health);
        Save.astraAcknowledgedMilestoneTotalLevel = seen;
        // Integer division rounds down to the ten that the other stat must reach, so 20 / 10 * 10
        // gives 20.
        string expected = reason.Length == 0 ? "" : Game.Of<Texts>().Format(reason, attack / 10 * 10);
        Assert.Equal((expected, reason.Length == 0), (Astra.GetBlockedReason(stat), Astra.CanLevelUp(stat)));
    }

    [Fact]
    public void A_gift_that_was_passed_counts_as_seen_but_not_one_that_waits()
    {
        // Levels 13 and 12 lie beyond the gift at a total of 20, so opening the screen marks it as
        // seen.
        SetLevels(13, 12);
        Astra.SyncMilestoneGateForOpenState();
        Assert.Equal((20, false), (Save.astraAcknowledgedMilestoneTotalLevel, Astra.IsUpgradeBlockedByMilestoneGate()));
        // A total of exactly 40 has just reached its gift, and opening must leave that one
        // waiting.
        SetLevels(20, 20);
        Astra.SyncMilestoneGateForOpenState();
        Assert.True(Astra.IsUpgradeBlockedByMilestoneGate());
    }

    [Fact]
    public void Gifts_heal_and_strengthen_the_hero_in_play()
    {
        Player hero = _driver.Put<Player>("warrior", 2, 2);
        // Known values take the place of the real table, so the sums below don't change with the
        // game's balance.
        Astra.rewardTable = new()
        {
            rewards =
            [
                Gift(AstraRewardType.AttackPercentOnRevive, 5),
                Gift(AstraRewardType.ReviveHealPercent, 10),
                Gift(AstraRewardType.HealOnBlessAcquirePercent, 10),
                Gift(AstraRewardType.HealingReceivedPercent, 25),
            ],
        };
        // 40 and 40 levels make four stages of ten, as many as the table has gifts.
        SetLevels(40, 40);
        Astra.ApplyPermanentUpgradesTo(hero.AttributeSystem);
        EventManager events = EventManager.Instance;
        events.OnPlayerSpawned?.Invoke(hero);
        float attack = hero.AttributeSystem.GetCalculateStat(StatType.Attack);
        // Leaves room to heal, as a full hero would hide the amount.
        hero.HealthSystem.SetCurrentHealth(1, 0);
        events.BroadcastPlayerRevived(hero);
        events.BroadcastPlayerRevived(hero);
        Assert.True(hero.AttributeSystem.GetCalculateStat(StatType.Attack) > attack);
        int tenth = hero.HealthSystem.GetAmountFromMaxHpPercent(0.1f);
        // Each revival heals a tenth of the maximum, raised by 25 percent. If the tenth is 12,
        // that is 15 each time, and 1 + 2 * 15 = 31 in the end.
        Assert.Equal(1 + 2 * (int)MathF.Round(tenth * 1.25f), hero.HealthSystem.CurrentHp);
        // Halves go to the even number: 2 becomes 2.5 and then 2, while 6 becomes 7.5 and then 8.
        // Without a hero the amount stays as it is.
        Assert.Equal(
            [0, 2, 8, 5],
            [
                Astra.ApplyHealingReceivedBonus(hero, 0),
                Astra.ApplyHealingReceivedBonus(hero, 2),
                Astra.ApplyHealingReceivedBonus(hero, 6),
                Astra.ApplyHealingReceivedBonus(null, 5),
            ]
        );
    }

    [Fact]
    public void Each_gift_that_is_for_a_stat_raises_it()
    {
        AttributeSystem stats = _driver.Put<Player>("warrior", 2, 2).AttributeSystem;
        SetLevels(10, 10);
        // The pattern fails on null, so types that belong to no stat are passed over.
        foreach (AstraRewardType type in Enum.GetValues<AstraRewardType>())
            if (AstraStats.Of(type, 10) is var (stat, _, _))
                Assert.True(With(Gift(type, 10), stat) > With(Gift(type, 0), stat), $"{type}");

        float With(AstraRewardEntry gift, StatType stat)
        {
            Astra.rewardTable = new() { rewards = [gift] };
            // Has to replace the gift of the call before. The value 10 is measured first, so if it
            // stayed, the value 0 would come out no lower and the test would fail.
            Astra.ApplyPermanentUpgradesTo(stats);
            return stats.GetCalculateStat(stat);
        }
    }

    GameDriver Start() => GameDriver.Start("ground", files: _files, server: new LastingServer(_server));

    static AstraRewardEntry Gift(AstraRewardType type, float value) => new() { rewardType = type, value = value };

    static void SetLevels(int attack, int health)
    {
        Save.astraAttackLevel = attack;
        Save.astraHpLevel = health;
    }

    /// <returns>What they cost.</returns>
    int Buy(AstraStatType stat, int levels)
    {
        int paid = 0;
        for (int i = 0; i < levels; i++)
        {
            // Read before the purchase, because afterwards it is the price of the next level, or 0
            // if that one has to wait.
            paid += Astra.GetUpgradeCost(stat);
            Assert.True(Buy(stat));
        }
        return paid;
    }

    /// <summary>
    /// Waits until the attempt has ended and tells whether the level was granted.
    /// </summary>
    bool Buy(AstraStatType stat) => _driver.Ask(_ => Astra.TryUpgradeStatAsync(stat));
}
