using Engine;
using Xunit;

public sealed class DangerAreaTests
{
    [Fact]
    public void It_is_seen_over_the_hero_but_not_over_a_foe()
    {
        using var driver = GameDriver.Start("ground");
        Player hero = driver.Put<Player>("mage", 4, 4);
        driver.Put<Enemy>("patient-foe", 5, 4);
        Assert.True(IsSeenOver(4));
        Assert.False(IsSeenOver(5));

        bool IsSeenOver(int column)
        {
            SceneObject shown = DangerArea.Show(driver[column, 4], fillSeconds: 1);
            driver.Run(0.1f);
            List<Sprite> sprites = [];
            shown.GetAllInChildren(sprites);
            return sprites.Exists(one => one.order > hero.Renderer.order);
        }
    }

    [Theory]
    [InlineData("ghoul", false)]
    [InlineData("ghoul-tuto-elite", true)]
    public void A_skull_warns_of_a_blow_that_takes_a_third_of_all_health(string foe, bool isHeavy)
    {
        using var driver = GameDriver.Start("ground");
        driver.Put<Player>("warrior", 4, 4);
        driver.Put<Enemy>(foe, 4, 5).SetAIEnabled(true);
        DangerArea? shown = null;
        driver.StepUntil(() => (shown = driver.Game.Tree.Root.GetInChildren<DangerArea>()) is not null, maxSeconds: 5);
        driver.Run(0.1f);
        Assert.Equal(isHeavy, shown?.skull.IsOn);
    }
}
