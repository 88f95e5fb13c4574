/*
 * Sets a foe burning one row behind the hero and checks that the order of the flames lies strictly
 * between those of the two bodies, so they cover the foe alone.
 */
using Engine;
using Xunit;

public sealed class DrawnWithBodyTests
{
    [Fact]
    public void Flames_on_a_foe_lie_over_it_but_not_over_the_hero_before_it()
    {
        using var driver = GameDriver.Start("ground");
        Player hero = driver.Put<Player>("warrior", 4, 4);
        Enemy foe = driver.Put<Enemy>("patient-foe", 4, 5);
        foe.ConditionHandler.AddEffect(StatusType.Burn, 1, hero, this);
        driver.Run(0.1f);
        Drawn flames = foe.Object.GetInChildren<DrawnWithBody>().Object.GetInChildren<Drawn>();
        Assert.InRange(flames.order, foe.Renderer.order + 1, hero.Renderer.order - 1);
    }
}
