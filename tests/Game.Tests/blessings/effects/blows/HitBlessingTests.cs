/*
 * Checks blessings that answer a hit, a death or a condition, on the board and records that
 * BlowFight brings along. Each case starts with a fresh foe at (6, 4), which the short Strike
 * touches; other foes are put where a test needs them. Sent and Hits hold what flew and what
 * landed. Time moves only through Driver.Run, so delays and durations can be checked on either
 * side of their end.
 */
using Engine;
using Xunit;
using static BlessTag;

/// <summary>Blessings that answer to each normal hit, or to a fall.</summary>
public sealed class HitBlessingTests : BlowFight
{
    readonly Enemy _foe;

    public HitBlessingTests() => _foe = Foe(6, 4);

    [Theory]
    [InlineData(3, 3)]
    [InlineData(12, 8)]
    [InlineData(0, 0)]
    public void Buckshot_flies_in_different_directions(float wanted, int pellets)
    {
        Board.Give(new BuckshotBuff { attackData = Attack("buckshot-pellet") }, (Scale, wanted));
        Strike();
        // Distinct directions and the plain count must both match, so pellets that share a path
        // don't slip through; 12 wanted are held to 8.
        Assert.Equal(
            pellets,
            Sent.Select(pellet => (MathF.Round(pellet.direction.X, 2), MathF.Round(pellet.direction.Y, 2)))
                .Distinct()
                .Count()
        );
        Assert.Equal(pellets, Sent.Count);
    }

    /// <summary>
    /// The rows sit on both sides of each limit: 0.3 of full life for the common foe, 0.05 for the
    /// king.
    /// </summary>
    [Theory]
    [InlineData("sparring-foe", 0.3f, true)]
    [InlineData("sparring-foe", 0.31f, false)]
    [InlineData("king-slime", 0.05f, true)]
    [InlineData("king-slime", 0.06f, false)]
    public void Black_light_ends_the_weak(string kind, float life, bool ends)
    {
        Enemy foe = Driver.Put<Enemy>(kind, 1, 1);
        HealthSystem health = foe.HealthSystem;
        // The small addition keeps Floor from losing a point when the product falls just short of
        // a whole number.
        health.SetCurrentHealth(MathF.Floor(health.MaxHp * life + 0.01f), 0);
        Board.Give("black-light", (Chance, 1));
        Strike(foe);
        Driver.Run(0.1f);
        Assert.True(health.CurrentHp > 0);
        Driver.Run(0.3f);
        Assert.Equal(ends, health.CurrentHp == 0);
    }

    [Fact]
    public void Black_light_shows_what_its_victim_has_lost()
    {
        _foe.HealthSystem.SetCurrentHealth(10, 0);
        Board.Give("black-light", (Chance, 1));
        Strike();
        Driver.Run(0.4f);
        // The number is the 10 life the foe still had, and Single also demands that no other
        // number is shown.
        Assert.Equal("10", Assert.Single(Driver.FindAll<DamageNumberView>()).Value);
    }

    [Fact]
    public void Black_light_spares_the_next_one_with_the_same_body()
    {
        _foe.HealthSystem.SetCurrentHealth(10, 0);
        Board.Give("black-light", (Chance, 1));
        Strike();
        // Given back before the delay is over, so the pending end meets an object that now serves
        // another foe.
        Pool.Return(_foe.Object);
        Enemy next = Foe(6, 4);
        Assert.Same(_foe, next);
        Driver.Run(1);
        Assert.Equal(next.HealthSystem.MaxHp, next.HealthSystem.CurrentHp);
    }

    /// <summary>Raid bosses have more life than an int holds.</summary>
    [Theory]
    [InlineData(100_000)]
    [InlineData(10_000_000_000)]
    public void Only_the_first_hit_of_a_predator_is_critical(long life)
    {
        // Leaves the blessing as the only source of critical hits.
        Hero.AttributeSystem.SetBaseStat(StatType.CriticalRate, 0);
        Hero.AttributeSystem.ForceRecalculate();
        // The int provider says 1 while the long one gives the real maximum. Ten thousand million
        // is beyond int's 2,147,483,647, so a comparison made in int would go wrong on the second
        // row.
        _foe.HealthSystem.Initialize(static () => 1, extendedBossMaxHpProvider: () => life);
        Board.Give("predator-strike", (Chance, 1));
        Board.Strike(_foe);
        Board.Strike(_foe);
        // The first hit finds the foe at full life; the second finds it hurt and stays plain,
        // though the chance is 1.
        Assert.Equal([true, false], Hits.Select(static hit => hit.IsCritical));
    }

    [Fact]
    public void A_crimson_dagger_begins_anew_and_never_doubles()
    {
        float usual = Board.Stat(StatType.CriticalRate);
        Board.Give(new CrimsonDaggerBuff(), (Chance, 1), (Time, 1), (Power, 30));
        Strike();
        Driver.Run(0.8f);
        Strike();
        Driver.Run(0.8f);
        // Hits at 0 and 0.8 seconds, looked at after 1.6: only the renewed second still runs, and
        // it counts once. It ends at 1.8, before the last look at 1.9.
        Assert.Equal(usual + 30, Board.Stat(StatType.CriticalRate), 0.01f);
        Driver.Run(0.3f);
        Assert.Equal(usual, Board.Stat(StatType.CriticalRate), 0.01f);
    }

    [Fact]
    public void Each_acrobatic_dagger_lasts_by_itself()
    {
        float usual = Board.Stat(StatType.CriticalRate);
        Board.Give("acrobatic-dagger", (Chance, 1), (Time, 1));
        foreach (float expected in (ReadOnlySpan<float>)[30, 60])
        {
            // Raising the event is enough; the foe needn't die, so it can be announced twice.
            Driver.Manager<EventManager>().OnEnemyDied?.Invoke(_foe);
            Assert.Equal(usual + expected, Board.Stat(StatType.CriticalRate), 0.01f);
            Driver.Run(0.6f);
        }
        // After 1.2 seconds the dagger from 0 is gone and the one from 0.6 has 0.4 left, so one
        // bonus of 30 remains.
        Assert.Equal(usual + 30, Board.Stat(StatType.CriticalRate), 0.01f);
        Driver.Run(0.6f);
        Assert.Equal(usual, Board.Stat(StatType.CriticalRate), 0.01f);
    }

    [Fact]
    public void What_befalls_one_foe_befalls_its_neighbours_once()
    {
        Enemy struck = Foe(2, 2),
            near = Foe(3, 3),
            far = Foe(5, 2);
        // Two such blessings must not answer each other for ever.
        Board.Give(new OversaturationBuff(), (Scale, 3));
        Board.Give(new OversaturationBuff(), (Scale, 3));
        // The strike comes first, because conditions spread only from a foe that was struck.
        Strike(struck);
        struck.ConditionHandler.AddEffect(StatusType.Burn, 0, Hero, this);
        Assert.Equal((true, true, false), (Burns(struck), Burns(near), Burns(far)));

        // The next foe in the same body was never struck.
        Pool.Return(struck.Object);
        Enemy next = Foe(6, 6),
            beside = Foe(7, 6);
        // Guards the test itself: only if the pool reuses the object can an old strike cling to
        // it.
        Assert.Same(struck, next);
        next.ConditionHandler.AddEffect(StatusType.Burn, 0, Hero, this);
        Assert.False(Burns(beside));

        static bool Burns(Enemy foe) => foe.ConditionHandler.HasStatus(StatusType.Burn);
    }

    /// <summary>Nobody would call them up again, and projectiles would miss them for ever.</summary>
    [Fact]
    public void Nobody_burrows_because_his_neighbour_does()
    {
        Board.Give(new OversaturationBuff(), (Scale, 3));
        // The foe is struck and its neighbour stands beside it, as in the burning test, so only
        // the kind of condition can stop the spreading.
        Strike();
        Enemy near = Foe(7, 4);
        _foe.ConditionHandler.AddEffectUntilRemoved(StatusType.Burrow, 0, _foe, this);
        Assert.False(near.ConditionHandler.HasStatus(StatusType.Burrow));
    }

    void Strike() => Strike(_foe);
}
