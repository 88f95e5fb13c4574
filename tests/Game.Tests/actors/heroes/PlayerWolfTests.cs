/*
 * Checks the hero who turns into a wolf when his charged strike is released: how long it lasts,
 * what it costs, what it changes and that it all goes away again. Most tests call Release first to
 * make him a wolf and then look at his stats, his picture or the foes beside him. StatsOf takes
 * his stats at one moment, so that those before, during and after the change can be compared as a
 * whole.
 */
using Engine;
using Xunit;

public sealed class PlayerWolfTests
{
    /// <summary>
    /// Becoming a wolf costs one health, but not the last one: 100 falls to 99, while 1 stays 1. At
    /// level 5 it costs nothing, and from the 30 s of level 3 nothing is lost.
    /// </summary>
    [Theory]
    [InlineData(0, 100, 99, 20)]
    [InlineData(0, 1, 1, 20)]
    [InlineData(3, 100, 99, 30)]
    [InlineData(5, 100, 100, 30)]
    public void His_strike_makes_him_a_wolf_for_a_while(int level, int life, int left, float seconds)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerWolf hero = ground.PutHero<PlayerWolf>("karon", level);
        ground.PutTarget(1);
        Picture human = hero.Renderer.picture;
        Stats before = StatsOf(hero);
        // Set after the stats were read and before the strike, so the cost is taken from a known
        // value.
        hero.HealthSystem.SetCurrentHealth(life, 0);
        ground.Release(hero, seconds: 0.7f);
        Assert.True(hero.IsWolf);
        Assert.Equal((left, "karon-wolf"), (hero.CurrentHp, hero.Renderer.picture.Name.Split('/')[^1]));
        // A tolerance of 0.51 leaves room for an attack rounded to a whole number.
        Assert.Equal(before.Attack * 1.3f, hero.AttackDamage, 0.51f);
        // Part of his time has already gone by within Release. For 20 s the two looks come 19.6 s
        // and 20.2 s after it, just before and just after he turns back.
        ground.Run(seconds - 0.4f);
        Assert.True(hero.IsWolf);
        ground.Run(0.6f);
        Assert.Equal((false, human, before), (hero.IsWolf, hero.Renderer.picture, StatsOf(hero)));
    }

    [Fact]
    public void A_wolf_hurts_a_foe_as_much_more_as_his_attack_grows()
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerWolf hero = ground.PutHero<PlayerWolf>("karon");
        Enemy foe = ground.PutTarget(1);
        int asMan = foe.LossDuring(() => ground.Strike(hero));
        // This strike hurts the foe as well, but LossDuring counts just what is lost within its
        // own call.
        ground.Release(hero, seconds: 1);
        Assert.Equal(asMan * 1.3f, foe.LossDuring(() => ground.Strike(hero)), 1f);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    [InlineData(5)]
    public void A_wolf_has_no_skill_and_every_hit_hurts_him_twice_as_much(int level)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerWolf hero = ground.PutHero<PlayerWolf>("karon", level);
        Enemy foe = ground.PutTarget(1);
        ground.Release(hero, seconds: 0.7f);
        // A second release may neither hurt the foe beside him nor leave him in the middle of an
        // action.
        Assert.Equal(0, foe.LossDuring(() => ground.Release(hero, seconds: 0.1f)));
        Assert.Equal(CharacterState.Idle, hero.CurrentState);
        // Health is set anew because the change may have cost him some. A hit of 20 then has to
        // leave exactly 60.
        hero.HealthSystem.SetCurrentHealth(100, 0);
        hero.HealthSystem.TakeDamage(Fighters.Hit(20, foe));
        Assert.Equal(100 - 2 * 20, hero.CurrentHp);
    }

    /// <summary>He has nothing to charge, so a slow hand means no less than a quick one.</summary>
    [Theory]
    [InlineData(0.25f)]
    [InlineData(1)]
    public void A_wolf_steps_however_long_the_key_is_held(float seconds)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerWolf hero = ground.PutHero<PlayerWolf>("karon");
        ground.Release(hero, seconds: 1);
        // Read once he is a wolf, so the single cell to the right is counted from where the strike
        // left him.
        Vector2Int from = hero.ThisGrid.pos;
        ground.Press(Key.D, seconds);
        ground.Run(0.5f);
        Assert.Equal((true, from + new Vector2Int(1, 0)), (hero.IsWolf, hero.ThisGrid.pos));
    }

    [Fact]
    public void A_wolf_who_begins_anew_stays_one_for_the_time_left_with_all_that_belongs_to_it()
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerWolf hero = ground.PutHero<PlayerWolf>("karon");
        ground.Release(hero, seconds: 1);
        Stats wolf = StatsOf(hero);
        ground.Run(10);
        ground.BeginAnew(hero, 0);
        // Equal stats show that beginning anew neither took the wolf's bonuses away nor added them
        // twice.
        Assert.Equal((true, wolf), (hero.IsWolf, StatsOf(hero)));
        // Some 21 s have passed since the strike. Had the 20 s begun again with the new start,
        // about 10 s would still be left.
        ground.Run(10);
        Assert.False(hero.IsWolf);
    }

    [Theory]
    [InlineData(End.Death)]
    [InlineData(End.NextRun)]
    [InlineData(End.SwitchedOff)]
    public void Nothing_of_the_wolf_stays_behind(End end)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerWolf hero = ground.PutHero<PlayerWolf>("karon", level: 5);
        Stats before = StatsOf(hero);
        Picture human = hero.Renderer.picture;
        ground.Release(hero, seconds: 1);
        Assert.True(hero.IsWolf);
        hero.Finish(end);
        // He is switched on again before the look, as a hero who is used once more must start as a
        // man.
        hero.Object.IsOn = true;
        Assert.Equal((false, human, before), (hero.IsWolf, hero.Renderer.picture, StatsOf(hero)));
    }

    [Fact]
    public void His_paws_take_turns_and_each_claws_two_cells()
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerWolf hero = ground.PutHero<PlayerWolf>("karon");
        ground.Release(hero, seconds: 1);
        // The hero stands at (0, 1), so the three foes are above, before and below him. They are
        // put after the change, and its strike can't touch them.
        Enemy[] row = [ground.PutTarget(1, 2), ground.PutTarget(1), ground.PutTarget(1, 0)];
        foreach (bool[] struck in new bool[][] { [true, true, false], [false, true, true] })
        {
            // Health is read before each blow. The foe in the middle is struck both times and
            // would otherwise count as struck from the first blow on.
            int[] before = [.. row.Select(foe => foe.CurrentHp)];
            ground.Strike(hero);
            Assert.Equal(struck, row.Zip(before, (foe, health) => foe.CurrentHp < health));
        }
    }

    /// <summary>
    /// Of 1000 health 300 is enough to make him quicker and 310 is not; at level 5 half is enough.
    /// Three cells away even a foe with 100 left doesn't count.
    /// </summary>
    [Theory]
    [InlineData(0, 2, 300, 1.2f)]
    [InlineData(0, 2, 310, 1)]
    [InlineData(5, 2, 500, 1.2f)]
    [InlineData(0, 3, 100, 1)]
    public void Wounded_prey_nearby_makes_him_quicker(int level, int cells, int life, float speed)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerWolf hero = ground.PutHero<PlayerWolf>("karon", level);
        (float step, float blow) = (hero.MoveSpeed, hero.AttackSpeed);
        // From (0, 1) to (2, 2) it is two columns and one row, which still counts as near.
        Enemy foe = ground.PutTarget(cells, 2, health: 1000);
        foe.HealthSystem.SetCurrentHealth(life, 0);
        ground.Run(0.6f);
        Assert.Equal(step * speed, hero.MoveSpeed, 0.001f);
        Assert.Equal(blow * speed, hero.AttackSpeed, 0.001f);
        foe.HealthSystem.ForceKill();
        // Once the prey is dead, both speeds must return to exactly what they were, without a rest
        // from the factor.
        ground.Run(0.6f);
        Assert.Equal((step, blow), (hero.MoveSpeed, hero.AttackSpeed));
    }

    static Stats StatsOf(Player hero) =>
        new(hero.AttackDamage, hero.MoveSpeed, hero.AttackSpeed, hero.CriticalDamage, hero.DefenceRate);

    /// <summary>
    /// A record struct compares by value, so one Assert covers all five stats, without any
    /// tolerance.
    /// </summary>
    readonly record struct Stats(float Attack, float Step, float Blow, float Critical, float Defence);
}
