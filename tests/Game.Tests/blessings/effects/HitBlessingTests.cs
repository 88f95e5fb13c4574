/*
 * Lets the hero's normal hits, or a foe's death, set off one blessing at a time and watches what
 * follows. The constructor puts one foe on the board and gathers every spawned module in _sent, so
 * a test can count projectiles and look at their directions. Strike reports a hit to the attack
 * system without an attack having to fly, and Driver.Run then moves the game's time on, because
 * many effects come late or wear off.
 */
using Engine;
using Xunit;
using static BlessTag;

/// <summary>Blessings that answer to the hero's normal hits.</summary>
public sealed class HitBlessingTests : IDisposable
{
    readonly BoardGame _game = new();
    readonly List<ModuleExecutor> _sent = [];
    readonly Enemy _foe;

    public HitBlessingTests()
    {
        _foe = Foe();
        Attacks.OnModuleSpawned += (_, flight) => _sent.Add(flight);
    }

    AttackSystem Attacks => _game.Hero.AttackSystem!; // Every hero has it.
    HealthSystem Target => _foe.HealthSystem!; // As every enemy.

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// More pellets than eight are not expected: 12 wanted still gives 8, each with a direction of
    /// its own.
    /// </summary>
    [Theory]
    [InlineData(3, 3)]
    [InlineData(12, 8)]
    [InlineData(0, 0)]
    public void Buckshot_flies_in_different_directions(float wanted, int pellets)
    {
        _game.Give(new BuckshotBuff { attackData = Attack("buckshot-pellet") }, (Scale, wanted));
        Strike();
        // Rounding makes directions equal that differ only by float noise. The total is checked as
        // well, since twelve pellets in eight directions would pass this line alone.
        Assert.Equal(pellets, _sent.Select(pellet => (MathF.Round(pellet.direction.X, 2), MathF.Round(pellet.direction.Y, 2))).Distinct().Count());
        Assert.Equal(pellets, _sent.Count);
    }

    [Fact]
    public void Bees_find_their_way_and_sting_once()
    {
        _game.Give(new BeehiveBuff { beeAttackData = Attack("bee"), honeyCombAttackData = Attack("honeycomb") }, (Chance, 1), (Scale, 3));
        Strike();
        Assert.Equal(3, _sent.Count);
        // Read after the strike, so that only the bees' stings are counted.
        float before = Target.CurrentHp;
        _game.Driver.Run(2);
        // A second sting from each bee would cost at least 24, well above the 18 allowed.
        Assert.InRange(before - Target.CurrentHp, 3 * 4, 3 * 6); // A fifth of 20 each, some of them critical.
        Assert.All(_sent, bee => Assert.False(bee.Object.IsActive));
    }

    [Theory]
    [InlineData("sparring-foe", 0.3f, true)]
    [InlineData("sparring-foe", 0.31f, false)]
    [InlineData("king-slime", 0.05f, true)]
    [InlineData("king-slime", 0.06f, false)]
    public void Black_light_ends_the_weak(string kind, float life, bool ends)
    {
        Enemy foe = _game.Driver.Put<Enemy>(kind, 1, 1);
        HealthSystem health = foe.HealthSystem!; // As above.
        // The product may lie a hair below a whole number, and Floor would then take a whole
        // point; the 0.01 prevents that.
        health.SetCurrentHealth(MathF.Floor(health.MaxHp * life + 0.01f), 0);
        _game.Give(new BlackLightBuff(), (Chance, 1));
        Strike(foe);
        // The end comes with a delay: nobody may be dead after 0.1 seconds, and the weak must be
        // after 0.4.
        _game.Driver.Run(0.1f);
        Assert.True(health.CurrentHp > 0);
        _game.Driver.Run(0.3f);
        Assert.Equal(ends, health.CurrentHp == 0);
    }

    [Fact]
    public void Black_light_spares_the_next_one_with_the_same_body()
    {
        Target.SetCurrentHealth(10, 0);
        _game.Give(new BlackLightBuff(), (Chance, 1));
        Strike();
        // The foe leaves while its end is still pending. The run below outlasts the delay, so an
        // end bound to the object alone would strike the newcomer.
        Pool.Return(_foe.Object);
        Enemy next = Foe();
        Assert.Same(_foe, next);
        _game.Driver.Run(1);
        Assert.Equal(next.HealthSystem!.MaxHp, next.HealthSystem.CurrentHp); // As above.
    }

    [Fact]
    public void A_crimson_dagger_begins_anew_and_never_doubles()
    {
        float usual = _game.Stat(StatType.CriticalRate);
        _game.Give(new CrimsonDaggerBuff(), (Chance, 1), (Time, 1), (Power, 30));
        Strike();
        _game.Driver.Run(0.8f);
        Strike();
        // 1.6 seconds after the first hit its own second is over, but the hit at 0.8 has carried
        // the bonus on to 1.8. It is 30 and not 60, and at 1.9 it is gone.
        _game.Driver.Run(0.8f);
        Assert.Equal(usual + 30, _game.Stat(StatType.CriticalRate), 0.01f);
        _game.Driver.Run(0.3f);
        Assert.Equal(usual, _game.Stat(StatType.CriticalRate), 0.01f);
    }

    [Fact]
    public void Each_acrobatic_dagger_lasts_by_itself()
    {
        float usual = _game.Stat(StatType.CriticalRate);
        _game.Give(new AcrobaticDaggerBuff(), (Chance, 1), (Time, 1));
        foreach (float expected in (ReadOnlySpan<float>)[30, 60])
        {
            // The death is only announced; the foe itself stays alive and can be used twice.
            _game.Driver.Manager<EventManager>().OnEnemyDied?.Invoke(_foe);
            Assert.Equal(usual + expected, _game.Stat(StatType.CriticalRate), 0.01f);
            _game.Driver.Run(0.6f);
        }
        // Now it is 1.2 seconds: the first dagger ended at 1.0, the second, begun at 0.6, lasts
        // until 1.6.
        Assert.Equal(usual + 30, _game.Stat(StatType.CriticalRate), 0.01f);
        _game.Driver.Run(0.6f);
        Assert.Equal(usual, _game.Stat(StatType.CriticalRate), 0.01f);
    }

    AttackData Attack(string name) => _game.Driver.Content.Get<AttackData>(name);

    Enemy Foe() => _game.Driver.Put<Enemy>("sparring-foe", 6, 4);

    void Strike(Enemy? foe = null) => Attacks.OnTargetHit((foe ?? _foe).HealthSystem, new() { damageRate = 0, isNormalAttack = true }, default, default);
}
