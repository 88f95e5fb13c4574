using Engine;
using Xunit;

public sealed class ChargeReachTests
{
    /// <summary>An archer, who shoots as long as he holds, shows it too.</summary>
    [Theory]
    [InlineData("warrior", 4)]
    [InlineData("archer", 3)]
    public void A_new_hero_shows_how_far_he_reaches_until_he_is_known(string name, int cells)
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.LayFloor(12, 12);
        Player hero = driver.Put<Player>(name, 2, 4);
        for (int held = 0; held < 6; held++)
        {
            driver.KeyDown(Key.D);
            driver.Run(0.4f);
            int[] reached = [.. Enumerable.Range(hero.ThisGrid.x + 1, held < 5 ? cells : 0)];
            Assert.Equal(reached, Shown());
            driver.KeyUp(Key.D);
            driver.Run(1);
            Assert.Empty(Shown());
        }

        int[] Shown() =>
            [
                .. driver
                    .FindAll<Sprite>()
                    .Where(static one => one.Object.Name == "ReachCell")
                    .Select(static one => (int)one.Object.Position.X)
                    .Order(),
            ];
    }
}
