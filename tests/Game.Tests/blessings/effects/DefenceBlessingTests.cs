/*
 * Checks blessings that react to hits, healing, shields and changes of the hero's greatest life.
 * Each test gives the hero a buff with chosen tag values, acts on its HealthSystem, mostly through
 * Hit, and reads life, immortality or stats, running the driver where time matters. The game is
 * new for each test, so nothing carries over.
 */
using Engine;
using Xunit;
using static BlessTag;

/// <summary>Blessings that answer to what happens to the hero.</summary>
public sealed class DefenceBlessingTests : IDisposable
{
    readonly BoardGame _game = new();

    HealthSystem Health => _game.Hero.HealthSystem!; // Every hero has it.

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_hood_protects_longer_than_any_hit_does()
    {
        // The hood is given one second: the hero is still immortal at 0.9 s and no longer at 1.1
        // s.
        _game.Give(new BanditHoodBuff(), (Time, 1));
        Hit();
        _game.Driver.Run(0.9f);
        Assert.True(Health.IsImmortal);
        _game.Driver.Run(0.2f);
        Assert.False(Health.IsImmortal);
    }

    [Fact]
    public void Of_two_rings_one_may_go_and_the_other_still_caps()
    {
        BlessInstance ring = _game.Give(new BerserkersRingBuff(), (Power, 0.3f));
        _game.Give(new BerserkersRingBuff(), (Power, 0.3f));
        _game.Owned.RemoveBlessing(ring.InstanceID);
        bool wasOverHalf = false;
        // Watches each change, since life that rose above half for a moment and was cut back would
        // look right at the end. Half is rounded up: of 101 it is 51.
        Health.OnHealthChanged += (now, _, most) => wasOverHalf |= now > (most + 1) / 2;
        _game.Hero.AttributeSystem!.SetBaseStat(StatType.Hp, 1000); // Every hero has one.
        _game.Hero.AttributeSystem.ForceRecalculate();
        Assert.Equal((1000, 500, false), (Health.MaxHp, Health.CurrentHp, wasOverHalf));
    }

    [Fact]
    public void Luck_comes_from_three_hits_of_the_same_enemy()
    {
        Enemy first = _game.Driver.Put<Enemy>("sparring-foe", 1, 1), second = _game.Driver.Put<Enemy>("sparring-foe", 7, 7);
        float usual = _game.Stat(StatType.DefenceRate);
        _game.Give(new BeginnersLuckBuff(), (Scale, 3), (Time, 2));
        // A trap makes it forget.
        foreach (Enemy? attacker in new[] { first, first, second, second, null, second, second })
        {
            Hit(attacker);
            Assert.Equal(usual, _game.Stat(StatType.DefenceRate));
        }
        // Where a saved run goes on, what was counted still counts.
        EventManager events = _game.Driver.Manager<EventManager>();
        events.ResumeRoom(() => events.OnRoomEnter?.Invoke(new(default, RoomType.CombatNoSecret, 9, 0, 0)));
        Hit(second);
        Assert.Equal(usual + 0.3f, _game.Stat(StatType.DefenceRate), 0.001f);
        _game.Driver.Run(2.1f);
        Assert.Equal(usual, _game.Stat(StatType.DefenceRate));
    }

    [Fact]
    public void A_necklace_answers_a_hit_with_rage()
    {
        float usual = _game.Stat(StatType.Attack);
        _game.Give(new GuardianNecklaceBuff(), (Chance, 1), (Time, 1));
        Hit();
        // The second hit at 0.7 s renews the rage until 1.7 s. At 1.4 s it is still on, at 1.5
        // times and not 2.25, and at 1.8 s it is over.
        _game.Driver.Run(0.7f);
        Hit();
        _game.Driver.Run(0.7f);
        Assert.Equal(usual * 1.5f, _game.Stat(StatType.Attack), 0.51f);
        _game.Driver.Run(0.4f);
        Assert.Equal(usual, _game.Stat(StatType.Attack));
    }

    [Fact]
    public void A_berserker_never_has_more_than_half_of_its_life()
    {
        int most = Health.MaxHp, half = (most + 1) / 2;
        BlessInstance ring = _game.Give(new BerserkersRingBuff(), (Power, 0.35f));
        Assert.Equal(half, Health.CurrentHp);
        Health.SetCurrentHealth(half - 5, 0);
        Health.Heal(30);
        Assert.Equal(half, Health.CurrentHp);
        Health.SetCurrentHealth(most, 0);
        Assert.Equal(half, Health.CurrentHp);
        _game.Hero.AttributeSystem!.AddModifier(StatType.Hp, new(20, ModifierType.Const, this, StatModifierLayer.Run)); // Every hero has it.
        _game.Hero.AttributeSystem.ForceRecalculate();
        // Twenty more life raise the half by 10, and the hero gets those 10 as well.
        Assert.Equal(half + 10, Health.CurrentHp);
        _game.Owned.RemoveBlessing(ring.InstanceID);
        Health.RestoreFullHealth();
        Assert.Equal(most + 20, Health.CurrentHp);
    }

    [Fact]
    public void A_blood_pack_turns_shields_into_life()
    {
        int most = Health.MaxHp;
        Health.SetCurrentHealth(100, 0);
        _game.Give(new BloodPackBuff(), (Chance, 1));
        // If most is 200, a shield of 20 makes the maximum 220 and life 140, with no shield left.
        Health.AddShield(most / 10);
        // The larger heart is full of what it has grown by.
        Assert.Equal((most + most / 10, 100 + 2 * (most / 10), 0), (Health.MaxHp, Health.CurrentHp, Health.CurrentShield));
    }

    /// <summary>
    /// No attacker means a trap. The release comes first, or hits in quick succession would be
    /// ignored and not counted.
    /// </summary>
    void Hit(Enemy? attacker = null)
    {
        Health.ReleaseImmortal(); // Every hit protects a hero for a moment.
        Health.TakeDamage(new() { DamageAmount = 1, Attacker = attacker?.Object, IsFromTrap = attacker is null });
    }
}
