using Engine;
using Xunit;

public sealed class SeeThroughTests
{
    [Fact]
    public void A_giant_is_seen_through_only_while_the_hero_stands_behind_it()
    {
        using var driver = GameDriver.Start("ground");
        Player hero = driver.Put<Player>("warrior", 0, 0);
        EnemyBoss giant = driver.Put<EnemyBoss>("king-slime", 4, 4);
        Stand(1);
        Assert.Equal(0.5f, giant.Renderer!.dye.A); // Every enemy is seen.
        Stand(-1);
        Assert.Equal(1, giant.Renderer.dye.A);

        void Stand(int rowsBehind)
        {
            hero.TeleportToGrid(driver[4, 4 + rowsBehind]);
            driver.Run(0.3f);
        }
    }
}
