using Xunit;
using static BlessTag;

/// <summary>Blessings that answer to what happens to the hero, and guard its life.</summary>
public sealed class GuardBlessingTests : IDisposable
{
    readonly BoardGame _game = new();

    Player Hero => _game.Hero;
    HealthSystem Health => Hero.HealthSystem;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_hood_protects_longer_than_any_hit_does()
    {
        _game.Give(new BanditHoodBuff(), (Time, 1));
        Hit();
        _game.Driver.Run(0.9f);
        Assert.True(Health.IsImmortal);
        _game.Driver.Run(0.2f);
        Assert.False(Health.IsImmortal);
    }

    [Fact]
    public void Luck_comes_from_three_hits_of_the_same_enemy()
    {
        Enemy first = _game.PutFoe(1, 1),
            second = _game.PutFoe(7, 7);
        float usual = _game.Stat(StatType.DefenceRate);
        _game.Give("beginners-luck", (Scale, 3), (Time, 2));
        // The hit of a trap ends the count.
        foreach (Enemy? attacker in new[] { first, first, second, second, null, second, second })
        {
            Hit(attacker);
            Assert.Equal(usual, _game.Stat(StatType.DefenceRate));
        }
        // Where a saved run goes on, what was counted still counts.
        _game.Driver.Manager<EventManager>().ResumeRoom(_game.EnterRoom);
        Hit(second);
        Assert.Equal(usual + 0.3f, _game.Stat(StatType.DefenceRate), 0.001f);
        _game.Driver.Run(2.1f);
        Assert.Equal(usual, _game.Stat(StatType.DefenceRate));
    }

    [Fact]
    public void A_necklace_answers_a_hit_with_rage()
    {
        float usual = _game.Stat(StatType.Attack);
        _game.Give("guardian-necklace", (Chance, 1), (Time, 1));
        Hit();
        _game.Driver.Run(0.7f);
        Hit();
        _game.Driver.Run(0.7f);
        Assert.Equal(usual * 1.5f, _game.Stat(StatType.Attack), 0.51f);
        _game.Driver.Run(0.4f);
        Assert.Equal(usual, _game.Stat(StatType.Attack));
    }

    [Fact]
    public void A_blood_pack_turns_shields_into_life()
    {
        int most = Health.MaxHp;
        Health.SetCurrentHealth(100, 0);
        _game.Give(new BloodPackBuff(), (Chance, 1));
        Health.AddShield(most / 10);
        // The larger heart is full of what it has grown by.
        Assert.Equal(
            (most + most / 10, 100 + 2 * (most / 10), 0),
            (Health.MaxHp, Health.CurrentHp, Health.CurrentShield)
        );
    }

    /// <summary>
    /// The weight guards by a hundredth for each full tenth of his life, and the steel heart by a tenth once a fifth is
    /// left. The last leaf makes him strike harder then, unless he has a shield.
    /// </summary>
    [Theory]
    [InlineData(100, 0, 0.1f, 0)]
    [InlineData(55, 0, 0.05f, 0)]
    [InlineData(20, 0, 0.02f + 0.1f, 0.5f)]
    [InlineData(20, 5, 0.02f + 0.1f, 0)]
    [InlineData(9, 0, 0.1f, 0.5f)]
    public void Life_and_shield_decide_what_guards(int life, int shield, float defence, float attack)
    {
        Hero.AttributeSystem.SetBaseStat(StatType.Hp, 100);
        Hero.AttributeSystem.ForceRecalculate();
        Health.SetCurrentHealth(100, 0);
        (float usualDefence, float usualAttack) = (_game.Stat(StatType.DefenceRate), _game.Stat(StatType.Attack));
        _game.Give(new WeightBuff(), (Power, 0.01f));
        _game.Give("steel-heart", (Scale, 0.2f));
        _game.Give("the-last-leaf", (Power, 0.5f));
        Health.SetCurrentHealth(life, shield);
        Assert.Equal(usualDefence + defence, _game.Stat(StatType.DefenceRate), 0.001f);
        Assert.Equal(usualAttack * (1 + attack), _game.Stat(StatType.Attack), 0.51f);
    }

    [Fact]
    public void A_charm_forgives_one_death_and_is_gone()
    {
        Bless record = _game.Driver.Content.Get<Bless>("shaman-charm");
        _game.Own(record);
        Health.TakeDamage(Fighters.Hit(99_999));
        // The blow of a poison frog poisons too, which must not kill him whom the charm has saved.
        Hero.ConditionHandler.AddEffect(StatusType.Poison, 0, null, this);
        _game.Driver.Run(6);
        Assert.Equal((1, false, false), (Health.CurrentHp, Hero.IsDie, _game.Owned.HasBless(record.itemID)));
        Health.TakeDamage(Fighters.Hit(99_999));
        Assert.Equal(0, Health.CurrentHp);
    }

    [Fact]
    public void A_spoon_gives_its_shield_once_for_the_whole_run()
    {
        BlessInstance spoon = _game.Give("spoon", (Power, 0.03f));
        int shield = Health.CurrentShield;
        Assert.Equal(Health.GetAmountFromMaxHpPercent(0.1f), shield);
        _game.Owned.ClearAllArtifacts(clearDictionary: false);
        _game.Owned.ReapplyAllBuffs();
        Assert.Equal((shield, 1), (Health.CurrentShield, spoon.customStateValue));
    }

    void Hit(Enemy? attacker = null)
    {
        Health.ReleaseImmortal(); // Every hit protects a hero for a moment.
        Health.TakeDamage(
            new()
            {
                DamageAmount = 1,
                Attacker = attacker?.Object,
                IsFromTrap = attacker is null,
            }
        );
    }
}
