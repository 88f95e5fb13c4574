/*
 * Checks that a hero behind a giant stays visible: the giant fades and the hero is drawn over it,
 * until he steps out or it dies. A hero who falls there must even be drawn over the dark veil.
 */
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
        // Before the giant it is solid again and he has the usual order of his row, 4 - 1 = 3.
        Assert.Equal((1, SortingOrder.Player.InRow(3)), (giant.Renderer.dye.A, hero.Renderer.order));
        // The giant may fall while it hides him.
        Stand(1);
        giant.HealthSystem.ForceKill();
        // What it falls apart into may hide him for a while, too.
        driver.StepUntil(() => hero.Renderer.order == SortingOrder.Player.InRow(5), maxSeconds: 10);

        // A positive number puts him behind the giant, a negative one before it; the wait lets the
        // fading finish.
        void Stand(int rowsBehind)
        {
            hero.TeleportToGrid(driver[4, 4 + rowsBehind]);
            driver.Run(0.3f);
        }
    }

    [Fact]
    public void A_hero_who_falls_behind_a_giant_is_seen_before_the_dark()
    {
        using var driver = GameDriver.Start("ground");
        Player hero = driver.Put<Player>("warrior", 4, 5);
        Enemy giant = driver.Put<Enemy>("king-slime", 4, 4);
        // A giant that acts could walk off and no longer hide him.
        giant.SetAIEnabled(false);
        driver.Run(0.3f);
        hero.HealthSystem.TakeDamage(new() { DamageAmount = DamageInfo.Deadly, Attacker = giant.Object });
        driver.Run(0.3f);
        Assert.InRange(hero.Renderer.order, driver.Find<RoomVeil>().order + 1, int.MaxValue);
    }
}
