using Xunit;

public sealed class SeeThroughTests
{
    [Theory]
    [InlineData("king-slime")]
    [InlineData("the-hand-l")]
    [InlineData("ghoul-tuto-elite")]
    public void Whoever_stands_behind_a_giant_is_seen_before_it(string kind)
    {
        using var driver = GameDriver.Start("ground");
        Player hero = driver.Put<Player>("warrior", 0, 0);
        Enemy giant = driver.Put<Enemy>(kind, 4, 4);
        Stand(1);
        Assert.Equal((0.65f, true), (giant.Renderer.dye.A, hero.Renderer.order > giant.Renderer.order));
        Stand(-1);
        Assert.Equal((1, SortingOrder.Player.InRow(3)), (giant.Renderer.dye.A, hero.Renderer.order));
        // The giant may fall while it hides him.
        Stand(1);
        giant.HealthSystem.ForceKill();
        driver.Run(5);
        Assert.Equal(SortingOrder.Player.InRow(5), hero.Renderer.order);

        void Stand(int rowsBehind)
        {
            hero.TeleportToGrid(driver[4, 4 + rowsBehind]);
            driver.Run(0.3f);
        }
    }
}
