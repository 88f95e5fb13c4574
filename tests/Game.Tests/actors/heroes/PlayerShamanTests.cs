/*
 * Checks the hero "shaman", whose blows call spirits that her skill later sends at a foe. Begin
 * makes the ground and the hero and fixes every roll of chance at 0.9, which calls ordinary
 * spirits; a test that wants strong ones puts 0.1 in its place. The tests then follow the list of
 * spirits as it fills, empties, stops halfway or passes into the next floor.
 */
using Xunit;

public sealed class PlayerShamanTests
{
    /// <summary>What one spirit takes from a foe. An ordinary one does half of what a strong one does.</summary>
    const int Ordinary = 14,
        Strong = 29,
        Nova = 22;

    [Theory]
    [InlineData(0, 6)]
    [InlineData(3, 10)]
    public void Each_blow_calls_one_spirit_while_there_is_room(int level, int most)
    {
        using GameDriver ground = Begin(out PlayerShaman hero, level);
        ground.PutTarget(1);
        // With two foes in reach of a blow, a spirit for each hit would show at once as a count
        // that is too high.
        ground.PutTarget(1, 0);
        // Goes two blows past the limit, where the count must stay as it is.
        for (int blow = 1; blow <= most + 2; blow++)
        {
            ground.Strike(hero);
            Assert.Equal(Math.Min(blow, most), hero.spirits.Count);
        }
    }

    [Theory]
    [InlineData(0, 0.9, 3 * Ordinary)]
    [InlineData(1, 0.9, 3 * Ordinary)]
    [InlineData(1, 0.1, 3 * Strong)]
    [InlineData(5, 0.1, 3 * Nova)]
    public void Her_skill_sends_all_spirits_at_the_nearest_foe(int level, double chance, int damage)
    {
        using GameDriver ground = Begin(out PlayerShaman hero, level);
        Enemy near = ground.PutTarget(1),
            far = ground.PutTarget(3);
        ground.Game.Add<IChance>(new FixedChance(chance));
        for (int blow = 0; blow < 3; blow++)
            ground.Strike(hero);
        // The roll matters when a spirit is called, not when it is sent. Setting it back keeps a
        // low roll out of the skill itself, and the strong ones still do 3 * 29 = 87, give or take
        // one for each.
        ground.Game.Add<IChance>(new FixedChance(0.9));
        Assert.InRange(near.LossDuring(() => ground.Release(hero)), damage - 3, damage + 3);
        Assert.Equal((0, Heroes.TargetHealth), (hero.spirits.Count, far.CurrentHp));
    }

    [Fact]
    public void Without_a_foe_nearby_or_when_he_falls_the_spirits_stay()
    {
        using GameDriver ground = Begin(out PlayerShaman hero);
        Enemy foe = ground.PutTarget(1);
        for (int blow = 0; blow < 5; blow++)
            ground.Strike(hero);
        // Four cells off is too far: she goes back to idle and keeps all five. Three cells off is
        // near enough.
        foe.TeleportToGrid(ground[4, 1]);
        ground.Release(hero, seconds: 0.1f);
        Assert.Equal((CharacterState.Idle, 5), (hero.CurrentState, hero.spirits.Count));
        foe.TeleportToGrid(ground[3, 1]);
        ground.Release(hero, seconds: 0);
        // Waits until two of the five have gone, then kills the foe. The three that are left must
        // stay with her.
        ground.StepUntil(() => hero.spirits.Count == 3, maxSeconds: 1);
        foe.HealthSystem.ForceKill();
        ground.Run(2);
        Assert.Equal(3, hero.spirits.Count);
    }

    [Fact]
    public void Spirits_go_with_her_to_the_next_floor_but_into_no_other_run()
    {
        using GameDriver ground = Begin(out PlayerShaman hero);
        ground.PutTarget(1);
        for (int blow = 0; blow < 3; blow++)
            ground.Strike(hero);
        ground.BeginAnew(hero, level: 0, goesOn: true);
        Assert.Equal(3, hero.spirits.Count);
        // A further blow shows that she can still call spirits after the change of floor.
        ground.Strike(hero);
        Assert.Equal(4, hero.spirits.Count);
        hero.ResetRunStartPassiveState();
        // Looks at the child objects as well, because an empty list alone would not show that the
        // spirits have been switched off.
        Assert.Equal((0, 0), (hero.spirits.Count, hero.spirits.Object.Children.Count(spirit => spirit.IsOn)));
    }

    static GameDriver Begin(out PlayerShaman hero, int level = 0)
    {
        GameDriver ground = GameDriver.Start("ground").LayFloor(8, 3);
        hero = ground.PutHero<PlayerShaman>("shaman", level);
        ground.Game.Add<IChance>(new FixedChance(0.9));
        return ground;
    }
}
