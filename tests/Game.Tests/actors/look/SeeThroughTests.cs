using Engine;
using Xunit;

public sealed class SeeThroughTests
{
    [Theory]
    [InlineData("king-slime")]
    [InlineData("ghoul-tuto-elite")]
    public void A_giant_is_seen_through_only_while_the_hero_stands_behind_it(string kind)
    {
        using var driver = GameDriver.Start("ground");
        Player hero = driver.Put<Player>("warrior", 0, 0);
        Enemy giant = driver.Put<Enemy>(kind, 4, 4);
        Stand(1);
        Assert.Equal(0.5f, giant.Renderer.dye.A);
        Stand(-1);
        Assert.Equal(1, giant.Renderer.dye.A);

        void Stand(int rowsBehind)
        {
            hero.TeleportToGrid(driver[4, 4 + rowsBehind]);
            driver.Run(0.3f);
        }
    }
}
