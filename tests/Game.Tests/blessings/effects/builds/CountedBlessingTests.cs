/*
 * Checks blessings that count blows or steps and then strengthen a blow or a stat. The constructor
 * sets the hero's critical rate to zero, so a critical hit in a test comes from the blessing and
 * not from chance. Tests give a blessing with chosen values, strike through BoardGame or
 * AttackSystem, and compare what onAttackHit reports, or the attack stat, with the expected
 * sequence.
 */
using Xunit;
using static BlessTag;

/// <summary>Blessings that count blows or steps towards a great blow.</summary>
public sealed class CountedBlessingTests : IDisposable
{
    readonly BoardGame _game = new();

    public CountedBlessingTests()
    {
        Hero.AttributeSystem.SetBaseStat(StatType.CriticalRate, 0);
        // The new base value must be worked into the final stats before any test strikes.
        Hero.AttributeSystem.ForceRecalculate();
    }

    Player Hero => _game.Hero;
    AttackSystem Attacks => Hero.AttackSystem;
    float Attack => _game.Stat(StatType.Attack);

    public void Dispose() => _game.Dispose();

    [Fact]
    public void An_anvil_counts_waves_and_the_last_one_is_critical()
    {
        List<bool> critical = [];
        Attacks.onAttackHit += (_, hit) => critical.Add(hit.IsCritical);
        _game.Give(new MarlinAnvilBuff(), (Scale, 2));
        Enemy foe = _game.PutFoe(6, 6),
            weak = _game.PutFoe(6, 5);
        // The anvil doesn't count a blow that kills.
        weak.HealthSystem.SetCurrentHealth(1, 0);
        _game.Strike(weak);
        for (int i = 0; i < 6; i++)
            _game.Strike(foe);
        // The first entry is the killing blow, which isn't counted. With a scale of 2, two blows
        // are then counted and the third is critical, twice over.
        Assert.Equal([false, false, false, true, false, false, true], critical);
    }

    [Fact]
    public void An_anvil_counts_the_blows_of_a_hero_who_has_several()
    {
        var other = new AttackData { damageRate = 1, isNormalAttack = true };
        Attacks.RegisterAttack(AttackType.Event, other);
        _game.Give(new MarlinAnvilBuff(), (Scale, 2));
        Enemy foe = _game.PutFoe(6, 6);
        List<bool> critical = [];
        Attacks.onAttackHit += (_, hit) => critical.Add(hit.IsCritical);
        foreach (AttackData blow in new[] { Hero.normalAttack, other, Hero.normalAttack })
        {
            // The serial comes from the instance of each attack, so the anvil has to keep one
            // count across two separate series of waves.
            int wave = Attacks.GetAttackInstance(blow).BeginHitWave();
            Attacks.OnTargetHit(foe.HealthSystem, blow, default, default, hitWaveSerial: wave);
        }
        Assert.Equal([false, false, true], critical);
    }

    [Fact]
    public void A_hammer_is_charged_by_steps_and_spares_pots()
    {
        _game.Give("wind-hammer", (Scale, 2));
        Enemy foe = _game.PutFoe(6, 6);
        var dealt = new List<int>();
        Attacks.onAttackHit += (target, hit) =>
        {
            if (target is not Pot)
                dealt.Add(hit.DamageAmount);
        };
        _game.Strike(foe);
        // Two steps fill the charge of scale 2. The hit on the pot that follows must not spend it,
        // so the next blow on the foe deals double and the one after it is plain again.
        _game.Walk(Direction.Left, Direction.Right);
        Attacks.OnTargetHit(_game.Driver.Put<Pot>("pot", 6, 5), Hero.normalAttack, default, default);
        _game.Strike(foe);
        _game.Strike(foe);
        Assert.Equal((2, 1), (dealt[1] / dealt[0], dealt[2] / dealt[0]));
    }

    [Fact]
    public void A_fleuret_strikes_harder_with_each_blow_until_it_rests()
    {
        _game.Give("ultralight-fleuret", (Time, 1));
        float plain = Attack;
        Enemy foe = _game.PutFoe(6, 6);
        for (int i = 0; i < 10; i++)
        {
            _game.Strike(foe);
            _game.Driver.Run(0.5f);
        }
        // Blows half a second apart stay within the rest time of 1, so the bonus lasts and reaches
        // a tenth. A further 0.6 seconds makes 1.1 since the last blow, and all of it is lost.
        Assert.Equal(plain * 1.1f, Attack, 0.01f * plain);
        _game.Driver.Run(0.6f);
        Assert.Equal(plain, Attack);
    }
}
