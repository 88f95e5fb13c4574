using Engine;
using Xunit;

public sealed class PlayerIceMageTests
{
    [Fact]
    public void A_hit_of_her_skill_feeds_the_storm_once_and_the_storm_bites_by_its_stacks()
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerIceMage hero = ground.PutHero<PlayerIceMage>("niv");
        Enemy near = ground.PutTarget(1),
            far = ground.PutTarget(3),
            beyond = ground.PutTarget(4);
        ground.Release(hero, seconds: 0.6f);
        Assert.Equal(
            (1, 38, 38, 0),
            (
                StacksOf(hero),
                Heroes.TargetHealth - near.CurrentHp,
                Heroes.TargetHealth - far.CurrentHp,
                Heroes.TargetHealth - beyond.CurrentHp
            )
        );
        Assert.Equal((true, false), (IsFrostbitten(near), IsFrostbitten(far)));
        // So it is in the next stage of a run.
        ground.BeginAnew(hero, level: 0, goesOn: true);
        ground.Release(hero, seconds: 0.6f);
        Assert.Equal(2, StacksOf(hero));

        // Two stacks bite twice as hard, once a second.
        ground.Run(0.5f);
        int before = near.CurrentHp;
        ground.Run(1);
        Assert.Equal(12, before - near.CurrentHp);
        near.TeleportToGrid(ground[5, 1]);
        ground.Step();
        Assert.False(IsFrostbitten(near));
        ground.Run(4);
        Assert.Equal((0, false), (StacksOf(hero), hero.storm.IsActive));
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
        int[] before = [.. row.Select(foe => foe.CurrentHp)];
        ground.Press(Key.D, 8.2f);
        int[] lost = [.. row.Zip(before, (foe, health) => health - foe.CurrentHp)];
        Assert.InRange(lost[0], 12 * 8, 14 * 9);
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
        hero.frostStormTickInterval = 100;
        List<int> Blows(int count) =>
            [.. Enumerable.Range(0, count).Select(_ => behind.LossDuring(() => ground.Strike(hero)))];
        ground.Release(hero, seconds: 0.6f);
        Assert.Equal([0, 0, 0], Blows(3));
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
        for (int stacks = 0; stacks < 3; stacks++)
            Assert.Equal(lost[0] * (2 + rate * stacks) / 2, lost[stacks], 1f);
    }

    /// <summary>The storm has a layer for each.</summary>
    static int StacksOf(PlayerIceMage hero) =>
        new[] { hero.storm.level1, hero.storm.level2, hero.storm.level3 }.Count(static level => level.IsOn);

    static bool IsFrostbitten(Enemy foe) => foe.ConditionHandler.HasStatus(StatusType.Frostbite);
}
