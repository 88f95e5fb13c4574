/*
 * Checks the hero "niv": the reach and damage of her skill, and the storm that each skill feeds
 * with one stack. The usual course is to put targets in her row, release the skill for 0.6 seconds
 * so that it lands, and then let time or blows pass and measure the health lost. StacksOf reads
 * the stacks from the storm's active layers, and IsFrostbitten shows whom the storm holds. Several
 * tests separate the storm's bites from other damage, since both lower the same health.
 */
using Engine;
using Xunit;

public sealed class PlayerIceMageTests
{
    [Fact]
    public void Her_skill_hits_all_on_three_cells_and_feeds_the_storm_around_her_once()
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerIceMage hero = ground.PutHero<PlayerIceMage>("niv");
        Enemy near = ground.PutTarget(1),
            far = ground.PutTarget(3),
            beyond = ground.PutTarget(4);
        int damage = (int)MathF.Round(hero.AttackDamage * hero.chargeAttack.damageRate);
        ground.Release(hero, seconds: 0.6f);
        // The targets stand at 1, 3 and 4, so the last is just out of reach. Full health minus
        // what is left gives the loss of each.
        Assert.Equal(
            [damage, damage, 0],
            new[] { near, far, beyond }.Select(static foe => Heroes.TargetHealth - foe.CurrentHp)
        );
        // Two foes were hit, but one use of the skill adds only one stack.
        Assert.Equal(1, StacksOf(hero));
        // The skill hit both, but only the foe beside her is within the storm, so the status comes
        // from the storm and not from the skill.
        Assert.True(IsFrostbitten(near));
        Assert.False(IsFrostbitten(far));
    }

    [Fact]
    public void Each_stack_makes_the_storm_bite_harder_also_in_the_next_stage_of_a_run()
    {
        const int BiteOfOneStack = 6;
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerIceMage hero = ground.PutHero<PlayerIceMage>("niv");
        Enemy near = ground.PutTarget(1);
        ground.Release(hero, seconds: 0.6f);
        // The first stack must live through the change of stage, so that the next skill makes it
        // two.
        ground.BeginAnew(hero, level: 0, goesOn: true);
        ground.Release(hero, seconds: 0.6f);
        Assert.Equal(2, StacksOf(hero));
        // It bites once a second.
        ground.Run(0.5f);
        // One second holds one bite, and two stacks make it 2 * 6 = 12.
        Assert.Equal(2 * BiteOfOneStack, near.LossDuring(() => ground.Run(1)));
    }

    [Fact]
    public void The_storm_lets_go_of_whoever_leaves_it_and_calms_down()
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerIceMage hero = ground.PutHero<PlayerIceMage>("niv");
        Enemy near = ground.PutTarget(1);
        ground.Release(hero, seconds: 0.6f);
        Assert.True(IsFrostbitten(near));
        near.TeleportToGrid(ground[5, 1]);
        // One step is enough: the frostbite must end as soon as the foe is outside, not when some
        // time has run out.
        ground.Step();
        Assert.False(IsFrostbitten(near));
        // With no new skill and no charging, this is long enough for the last stack to go.
        ground.Run(5.5f);
        Assert.Equal(0, StacksOf(hero));
        Assert.False(hero.storm.IsActive);
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(1, 2)]
    public void While_she_charges_the_storm_lasts_bites_twice_as_often_and_later_reaches_further(int level, int reach)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerIceMage hero = ground.PutHero<PlayerIceMage>("niv", level);
        Enemy[] row = [ground.PutTarget(1), ground.PutTarget(2), ground.PutTarget(3)];
        ground.Release(hero, seconds: 0.6f);
        // Taken only after the skill, which itself reaches all three cells, so that the losses
        // below come from the storm alone.
        int[] before = [.. row.Select(foe => foe.CurrentHp)];
        // At two bites a second, 8.2 seconds give about 16; at the usual pace there would be about
        // 8. It is also longer than the 5.5 seconds in which an uncharged storm calms down, so a
        // stack left at the end shows that charging keeps it.
        ground.Press(Key.D, 8.2f);
        int[] lost = [.. row.Zip(before, (foe, health) => health - foe.CurrentHp)];
        // Between 16 and 18 bites, each of six or seven.
        Assert.InRange(lost[0], 16 * 6, 18 * 7);
        Assert.Equal((reach > 1, 0), (lost[1] > 0, lost[2]));
        Assert.True(StacksOf(hero) > 0);
    }

    [Fact]
    public void In_a_full_storm_every_third_blow_breaks_ice_out_around_whom_it_hits()
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerIceMage hero = ground.PutHero<PlayerIceMage>("niv", level: 3);
        Enemy struck = ground.PutTarget(1),
            behind = ground.PutTarget(2);
        // Puts the storm's own bites off beyond the end of the test, so that whatever the foe
        // behind loses comes from the ice.
        hero.frostStormTickInterval = 100;
        List<int> Blows(int count) =>
            [.. Enumerable.Range(0, count).Select(_ => behind.LossDuring(() => ground.Strike(hero)))];
        ground.Release(hero, seconds: 0.6f);
        Assert.Equal([0, 0, 0], Blows(3));
        // Two more skills bring the stacks from one to three, which makes the storm full.
        for (int stack = 0; stack < 2; stack++)
            ground.Release(hero, seconds: 0.6f);
        List<int> lost = Blows(6);
        Assert.Equal([false, false, true, false, false, true], lost.Select(life => life > 0));
        Assert.True(struck.CurrentHp < behind.CurrentHp);
    }

    [Fact]
    public void A_storm_that_can_never_be_full_breaks_no_ice_out()
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerIceMage hero = ground.PutHero<PlayerIceMage>("niv", level: 3);
        hero.frostStormTickInterval = 100;
        // One stack now reaches the maximum. Even so the third blow must bring no ice: to be at
        // the maximum is not enough if that is below a full storm.
        hero.maxFrostStormStacks = 1;
        ground.PutTarget(1);
        Enemy behind = ground.PutTarget(2);
        ground.Release(hero, seconds: 0.6f);
        Assert.Equal(1, StacksOf(hero));
        for (int blow = 0; blow < 3; blow++)
            Assert.Equal(0, behind.LossDuring(() => ground.Strike(hero)));
    }

    [Theory]
    [InlineData(End.Death)]
    [InlineData(End.NextRun)]
    [InlineData(End.SwitchedOff)]
    public void Nothing_of_the_storm_stays_behind(End end)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerIceMage hero = ground.PutHero<PlayerIceMage>("niv", level: 5);
        Enemy foe = ground.PutTarget(1);
        ground.Release(hero, seconds: 0.6f);
        Assert.True(IsFrostbitten(foe));
        hero.Finish(end);
        ground.Step();
        Assert.Equal((0, false, false), (StacksOf(hero), IsFrostbitten(foe), hero.storm.Object.IsOn));
        // Beginning again and again must not add the bonus each time: three beginnings that pile
        // up would give 0.3 instead of 0.1.
        for (int times = 0; times < 3; times++)
            ground.BeginAnew(hero, 1);
        Assert.Equal(0.1f, hero.AttributeSystem.FrostbiteTargetDamageBonus, 0.0001f);
    }

    [Theory]
    [InlineData(4, 0)]
    [InlineData(5, 1)]
    public void At_the_last_breakthrough_each_stack_adds_her_whole_attack_to_her_skill(int level, float rate)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerIceMage hero = ground.PutHero<PlayerIceMage>("niv", level);
        Enemy foe = ground.PutTarget(3);
        List<int> lost =
        [
            .. Enumerable.Range(0, 3).Select(_ => foe.LossDuring(() => ground.Release(hero, seconds: 0.6f))),
        ];
        // Each release finds the stacks of those before it: none, one and two. With a rate of 1
        // the losses stand as 2 : 3 : 4, so 100 would grow to 150 and 200; with a rate of 0 they
        // stay equal. The tolerance of 1 allows for rounding.
        for (int stacks = 0; stacks < 3; stacks++)
            Assert.Equal(lost[0] * (2 + rate * stacks) / 2, lost[stacks], 1f);
    }

    /// <summary>The storm has a layer for each.</summary>
    static int StacksOf(PlayerIceMage hero) =>
        new[] { hero.storm.level1, hero.storm.level2, hero.storm.level3 }.Count(static level => level.IsActive);

    static bool IsFrostbitten(Enemy foe) => foe.ConditionHandler.HasStatus(StatusType.Frostbite);
}
