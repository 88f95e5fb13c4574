/*
 * Checks the hero "mage": which attacks and texts each breakthrough gives her, how her meteors
 * fall, and how fire spreads from a burning foe that dies. The first two tests only read what the
 * hero holds after she has been put on the ground, while the others act and let time run. The
 * level given to PutHero is her breakthrough, but the level given to Release is the stage of the
 * charge.
 */
using Xunit;

public sealed class PlayerMageTests
{
    /// <summary>
    /// Her blow and both stages of her charge, each by the breakthrough that has brought it; 0 is what she begins with.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0, 0)]
    [InlineData(2, 0, 1, 1)]
    [InlineData(4, 3, 3, 3)]
    [InlineData(5, 3, 3, 5)]
    public void Breakthroughs_bring_better_attacks(int level, int normal, int charged, int second)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerMage hero = ground.PutHero<PlayerMage>("mage", level);
        AttackData bolt = ground.Content.Get<AttackData>("mage-bolt"),
            fireball = ground.Content.Get<AttackData>("mage-fireball");
        // Compares the objects themselves, not their values, so an equal copy would fail. The
        // column for the blow tells only 0 from the rest.
        Assert.Same(normal == 0 ? bolt : hero.breakthrough3Attack, hero.normalAttack);
        Assert.Same(Charge(charged), hero.GetChargeAttack(1));
        Assert.Same(Charge(second), hero.GetChargeAttack(2));
        // From level 2 on she charges in nine tenths of the time: 0.7 * 0.9 = 0.63.
        Assert.Equal(level >= 2 ? 0.63f : 0.7f, hero.ChargeTime, 0.001f);

        // Turns a number from the table into the attack it stands for; 5 falls to the last arm.
        AttackData? Charge(int since) =>
            since switch
            {
                0 => fireball,
                1 => hero.breakthrough1ChargeAttack,
                3 => hero.breakthrough3ChargeAttack,
                _ => hero.breakthrough5Attack,
            };
    }

    [Theory]
    [InlineData(0, 15)]
    [InlineData(2, 15)]
    [InlineData(4, 30)]
    [InlineData(5, 30)]
    public void Her_texts_tell_how_likely_her_blows_burn_and_how_strong_her_meteors_are(int level, int percent)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerMage hero = ground.PutHero<PlayerMage>("mage", level);
        // Only the first number depends on her level, and it doubles between 2 and 4. The two
        // texts below must read the same at every level tried, even before she has those
        // breakthroughs.
        Assert.Equal($"{percent} 1 50 3", hero.GetPassiveDescription("{0} {1} {2} {3}"));
        Assert.Equal("30 %", hero.GetBreakthroughDescription(3, "{0} %"));
        Assert.Equal("3: 200 %", hero.GetBreakthroughDescription(5, "{0}: {1} %"));
    }

    [Theory]
    [InlineData(0, false, PlayerMage.MeteorBreakthroughTargetCount)]
    [InlineData(1, false, 6)]
    [InlineData(1, true, 3)]
    public void A_meteor_falls_on_each_of_three_enemies_and_twice_with_karma(
        float chance,
        bool isSwitchedOff,
        int meteors
    )
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerMage hero = ground.PutHero<PlayerMage>("mage", level: 5);
        foreach (int x in new[] { 2, 4, 6 })
            ground.PutTarget(x);
        // A fourth foe, to show that the meteors stop at three targets.
        ground.PutTarget(7, 0);
        // A chance of 1 doubles every meteor, 3 * 2 = 6, and 0 none.
        hero.AttributeSystem.Tune(this, tuning =>
            (tuning.SummonDuplicateChance, tuning.SummonDuplicatePerformance) = (chance, 0.5f)
        );
        int fallen = 0;
        hero.AttackSystem.OnModuleSpawned += (_, _) => fallen++;
        ground.Release(hero, level: 2, seconds: 0);
        // Stops right after the first three, while their doubles are still to come. Switching her
        // off now must drop those, so the count stays at three.
        ground.StepUntil(() => fallen == 3, maxSeconds: 1);
        if (isSwitchedOff)
        {
            hero.Object.IsOn = false;
            hero.Object.IsOn = true;
        }
        ground.Run(1.5f);
        Assert.Equal(meteors, fallen);
    }

    [Fact]
    public void Meteors_hit_when_they_land()
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerMage hero = ground.PutHero<PlayerMage>("mage", level: 5);
        Enemy foe = ground.PutTarget(4);
        ground.Release(hero, level: 2, seconds: 0.6f);
        // The skill is already out, but the foe must still be unhurt: the damage belongs to the
        // landing, not to the release.
        Assert.Equal(Heroes.TargetHealth, foe.CurrentHp);
        ground.Run(0.6f);
        Assert.True(foe.CurrentHp < Heroes.TargetHealth);
    }

    [Theory]
    [InlineData(2, false)]
    [InlineData(3, true)]
    public void Fire_spreads_from_the_dead(int level, bool spreads)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerMage hero = ground.PutHero<PlayerMage>("mage", level);
        Enemy burning = ground.PutTarget(3);
        Enemy near = ground.PutTarget(5, 0);
        Enemy far = ground.PutTarget(6);
        // Another room switches her off and on, which must not end her passive.
        hero.Object.IsOn = false;
        hero.Object.IsOn = true;
        burning.ConditionHandler.AddEffect(StatusType.Burn, 0, hero, this);
        // The foe has to burn before it dies, since its burning is what spreads.
        burning.HealthSystem.ForceKill();
        // The near one stands two columns and one row from the dead foe, the far one three
        // columns. Only the first may catch fire, and only from level 3 on.
        Assert.Equal(
            (spreads, false),
            (near.ConditionHandler.HasStatus(StatusType.Burn), far.ConditionHandler.HasStatus(StatusType.Burn))
        );
    }
}
