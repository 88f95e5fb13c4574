/*
 * Lets the warrior dash and counts the ghosts he leaves behind, first in slow motion and then at
 * full speed.
 */
using Engine;
using Xunit;

public sealed class DashTrailTests
{
    [Fact]
    public void Its_ghosts_stay_until_they_have_faded_also_in_slow_motion()
    {
        using GameDriver ground = GameDriver.Start("ground").LayFloor(5, 3);
        PlayerWarrior hero = ground.PutHero<PlayerWarrior>("warrior");
        Assert.True(hero.PerformDashAction(Direction.Right, hero.dashDistance, hero.dashSpeed));
        ground.Run(0.2f);
        int left = Ghosts();
        Assert.InRange(left, 3, 10);
        // At a tenth of the speed, 0.5 s bring the ghosts just 0.05 s nearer to their end, so none
        // may be missing.
        ground.Game.Clock.Slow(this, 0.1f);
        ground.Run(0.5f);
        Assert.Equal(left, Ghosts());
        ground.Game.Clock.Release(this);
        ground.Run(0.3f);
        Assert.Equal(0, Ghosts());

        int Ghosts() => ground.FindAll<Figure>().Count(static one => one.Object.Name == "DashGhost");
    }
}
