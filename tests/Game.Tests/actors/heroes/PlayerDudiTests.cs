/*
 * Plays the hero "dudi" on an 8 by 3 floor and checks how its souls are earned, spent, kept and
 * capped. xunit builds a new instance of the class for each test, so no test sees the ground of
 * another, and Dispose ends it. The tests act through the driver: Strike gives a blow, Release
 * lets the skill go and Run lets time pass. SoulCount and CriticalRate are then read back from the
 * hero.
 */
using Xunit;

public sealed class PlayerDudiTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(8, 3);

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void Every_third_blow_brings_a_soul_that_makes_critical_hits_likelier()
    {
        PlayerDudi hero = _ground.PutHero<PlayerDudi>("dudi");
        _ground.PutTarget(1);
        float usual = hero.CriticalRate;
        // Three blows make a soul, so seven leave two souls and one blow towards the next: 7 = 2 *
        // 3 + 1.
        for (int blow = 0; blow < 7; blow++)
            _ground.Strike(hero);
        Assert.Equal((2, 1), (hero.SoulCount, hero.AttackStack));
        Assert.Equal(usual + 2 * hero.critRatePerSoul, hero.CriticalRate, 0.001f);
    }

    [Fact]
    public void The_skill_needs_souls_and_spends_them_all()
    {
        PlayerDudi hero = _ground.PutHero<PlayerDudi>("dudi");
        Enemy foe = _ground.PutTarget(1);
        float usual = hero.CriticalRate;
        Assert.Equal(0, foe.LossDuring(() => _ground.Release(hero, seconds: 1)));

        hero.AddSoul();
        hero.AddSoul();
        AttackData skill = hero.soulAttacks[0];
        float criticalRate = -1;
        // Takes the critical rate at the very moment of a hit. A hit by another attack sets -1
        // again, so the check below passes only if the last hit was the skill's.
        hero.AttackSystem.onAttackHit += (_, hit) => criticalRate = hit.AttackData == skill ? hero.CriticalRate : -1;
        // Only a lower bound, because a critical hit may take more.
        int least = (int)MathF.Round(hero.AttackDamage * skill.damageRate);
        Assert.True(foe.LossDuring(() => _ground.Release(hero)) >= least);
        Assert.Equal(0, hero.SoulCount);
        // The souls have gone before the skill hits.
        Assert.Equal((usual, usual), (criticalRate, hero.CriticalRate));
    }

    [Fact]
    public void In_the_next_stage_its_blows_bring_souls_as_before()
    {
        PlayerDudi hero = _ground.PutHero<PlayerDudi>("dudi");
        _ground.PutTarget(1);
        for (int stage = 1; stage <= 2; stage++)
        {
            for (int blow = 0; blow < 3; blow++)
                _ground.Strike(hero);
            Assert.Equal(stage, hero.SoulCount);
            // With goesOn the soul must survive, so three more blows make it two. Losing the
            // souls, or the count of blows, would fail the second round.
            _ground.BeginAnew(hero, level: 0, goesOn: true);
        }
    }

    [Fact]
    public void The_souls_lend_that_skill_what_they_gave()
    {
        PlayerDudi hero = _ground.PutHero<PlayerDudi>("dudi");
        _ground.PutTarget(1);
        // So high a rate makes one soul enough for a sure critical hit. If no hit comes at all,
        // isCritical stays null and the check fails too.
        hero.critRatePerSoul = 100;
        hero.AddSoul();
        bool? isCritical = null;
        hero.AttackSystem.onAttackHit += (_, hit) => isCritical = hit.IsCritical;
        _ground.Release(hero);
        Assert.True(isCritical);
    }

    [Fact]
    public void Karma_can_bring_a_second_soul_of_half_the_strength()
    {
        PlayerDudi hero = _ground.PutHero<PlayerDudi>("dudi");
        float usual = hero.CriticalRate;
        // A chance of 1 makes the second soul certain. It counts as a whole soul but adds half the
        // rate: 1 + 0.5 = 1.5.
        hero.AttributeSystem.Tune(this, tuning =>
            (tuning.SummonDuplicateChance, tuning.SummonDuplicatePerformance) = (1, 0.5f)
        );
        hero.AddSoul();
        Assert.Equal((2, usual + 1.5f * hero.critRatePerSoul), (hero.SoulCount, hero.CriticalRate));
    }

    /// <summary>Cut short before its blow, a skill costs nothing.</summary>
    [Theory]
    [InlineData(0, 4)]
    [InlineData(3, 8)]
    public void Only_so_many_souls_stay_until_the_next_run(int level, int most)
    {
        PlayerDudi hero = _ground.PutHero<PlayerDudi>("dudi", level);
        // Ten exceeds both caps, 4 and 8.
        for (int soul = 0; soul < 10; soul++)
            hero.AddSoul();
        Assert.Equal(most, hero.SoulCount);
        _ground.Release(hero, seconds: 0.05f);
        hero.CancelCurrentAction();
        _ground.Run(1);
        Assert.Equal(most, hero.SoulCount);
        hero.ResetRunStartPassiveState();
        Assert.Equal(0, hero.SoulCount);
    }
}
