/*
 * Checks single blessings by what they change on the hero: attacks sent out, stats, shield and
 * charge. Each test lays a blessing on a fresh board, brings about the state or the hits that it
 * answers to, and compares the figures with those from before or with the values in the content.
 * Two tests also take the blessing off again to see that its effect goes with it. The last two
 * leave blessings aside and check how charge is counted and how the skill is held.
 */
using Engine;
using Xunit;
using static BlessTag;

public sealed class BlessingEffectTests : IDisposable
{
    readonly BoardGame _game = new();

    AttributeSystem Stats => _game.Hero.AttributeSystem;
    HealthSystem Health => _game.Hero.HealthSystem;
    AttackSystem Attacks => _game.Hero.AttackSystem;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Normal_hits_throw_boomerangs_until_the_blessing_goes()
    {
        int thrown = 0;
        AttackData boomerang = _game.Driver.Content.Get<AttackData>("boomerang");
        Attacks.OnModuleSpawned += (attack, _) => thrown += attack.Data == boomerang ? 1 : 0;
        _game.Lay(0, "boomerang", Power);
        Strike();
        Assert.InRange(thrown, 3, 40);
        Assert.Equal(0, Attacks.GetAttackInstance(boomerang).FinalPercentDamageBonus);
        // Two more blessings of the same tag complete the row of slots 0 to 2, which lifts the
        // bonus from 0 to 0.3.
        _game.Lay(1, Power);
        _game.Lay(2, Power);
        Assert.Equal(0.3f, Attacks.GetAttackInstance(boomerang).FinalPercentDamageBonus, 0.001f);

        int before = thrown;
        _game.Board.RemoveBlessingFromBoard(0, 0);
        Strike();
        // After the removal, a missing attack instance and one without a bonus are equally right.
        Assert.Equal((before, 0), (thrown, Attacks.GetAttackInstance(boomerang)?.FinalPercentDamageBonus ?? 0));

        void Strike()
        {
            AttackData blow = _game.Hero.normalAttack;
            // The blows are reported without a target, so no foe is needed. The two steps after
            // them let the game send out what they set off before it is counted.
            for (int i = 0; i < 100; i++)
                Attacks.OnTargetHit(null, blow, default, default);
            _game.Driver.Step();
            _game.Driver.Step();
        }
    }

    [Fact]
    public void The_last_dance_lasts_while_the_hero_is_in_danger()
    {
        BlessInstance dance = _game.Lay(0, "last-dance", Power);
        float calm = Stats.GetCalculateStat(StatType.CriticalRate),
            little = ((LastDanceBuff)dance.BaseData.buffEffect).littleLife,
            bonus = 100 * _game.ValuesOf("last-dance")[0];
        // Each row holds a share of life, a shield and the expected gain. The bonus comes at the
        // limit itself but not just above it, a shield of 1 is enough to stop it, and the full
        // life at the end shows that it goes again.
        foreach (
            (float life, int shield, float more) in (ReadOnlySpan<(float, int, float)>)
                [(little + 0.01f, 0, 0), (little, 0, bonus), (little / 3, 1, 0), (little / 3, 0, bonus), (1, 0, 0)]
        )
        {
            // The small addition keeps a product such as 29.99999 from being floored to 29, which
            // would miss the limit.
            Health.SetCurrentHealth(MathF.Floor(Health.MaxHp * life + 0.001f), shield);
            Assert.Equal(calm + more, Stats.GetCalculateStat(StatType.CriticalRate), 0.01f);
        }
    }

    [Fact]
    public void A_blue_potion_charges_the_skill_sooner()
    {
        float before = Stats.GetCalculateStat(StatType.ChargeTime);
        _game.Lay(0, "blue-potion", Power);
        Assert.Equal(
            before * (1 - _game.ValuesOf("blue-potion")[0]),
            Stats.GetCalculateStat(StatType.ChargeTime),
            0.001f
        );
    }

    [Fact]
    public void A_relic_now_and_then_keeps_the_shield_whole()
    {
        _game.Lay(0, "cross-relic", Chance);
        int kept = 0;
        for (int i = 0; i < 200; i++)
        {
            // The shield of 10 can take the whole hit of 5, so life stays at 100 either way, and a
            // shield still at 10 means that the relic worked.
            Health.SetCurrentHealth(100, 10);
            Health.TakeDamage(Fighters.Hit(5));
            Health.ReleaseImmortal(); // Every hit protects a hero for a moment.
            if (Health.CurrentShield == 10)
                kept++;
            Assert.Equal(100, Health.CurrentHp);
        }
        // The bounds are 10 % and 32.5 % of the 200 hits, wide enough for chance.
        Assert.InRange(kept, 20, 65);
    }

    [Fact]
    public void Attack_follows_the_shield()
    {
        float attack = Attack();
        float most = _game.ValuesOf("holy-water")[0];
        _game.Lay(0, "holy-water", Power);
        Assert.Equal(attack, Attack());
        Health.SetCurrentHealth(100, Health.MaxHp / 2f);
        // The bonus grows with the shield's share of full life and stops at the whole: with an
        // attack of 100 and a value of 0.4, half gives 120, and three times full life gives 140.
        // The tolerance leaves room for rounding to whole numbers.
        Assert.Equal(attack * (1 + most / 2), Attack(), 0.51f);
        Health.SetCurrentHealth(100, Health.MaxHp * 3f);
        Assert.Equal(attack * (1 + most), Attack(), 0.51f);
        _game.Board.RemoveBlessingFromBoard(0, 0);
        Assert.Equal(attack, Attack());

        float Attack() => Stats.GetCalculateStat(StatType.Attack);
    }

    /// <summary>
    /// Counts the multiples of the step that are reached after the old value. From 0.2 to 0.3
    /// passes 0.25 and gives 1, while starting on 0.25 does not count it again. A falling charge or
    /// a step of 0 gives none.
    /// </summary>
    [Theory]
    [InlineData(0, 1, 0.25f, 4)]
    [InlineData(0.2f, 0.3f, 0.25f, 1)]
    [InlineData(0.25f, 0.49f, 0.25f, 0)]
    [InlineData(1, 0, 0.25f, 0)]
    [InlineData(0, 1, 0, 0)]
    public void Charge_is_counted_in_steps(float before, float now, float step, int steps) =>
        Assert.Equal(steps, BlessingEffect.ChargeSteps(before, now, step));

    [Fact]
    public void A_hero_holds_its_skill_until_it_lets_go()
    {
        _game.Driver.KeyDown(Key.D);
        _game.Driver.Run(0.5f);
        Assert.Equal((true, true), (_game.Hero.IsHoldingActiveSkill, _game.Hero.IsChargingActiveSkill));
        _game.Driver.KeyUp(Key.D);
        _game.Driver.Run(0.1f);
        Assert.False(_game.Hero.IsHoldingActiveSkill);
    }
}
