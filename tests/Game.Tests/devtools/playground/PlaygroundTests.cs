/*
 * Checks the playground scenes: popups under a lost connection, what enemies carry, the return of
 * a fallen hero, and the memory a calm room uses. Each test starts a driver in the scene it needs.
 */
using Engine;
using Xunit;

public sealed class PlaygroundTests
{
    [Fact]
    public void Escape_closes_and_opens_nothing_behind_a_lost_connection()
    {
        using var driver = GameDriver.Start("playground");
        driver.Click(driver.Find<PlaygroundScreen>().popups);
        driver.Run(1);
        PlaygroundPopups popups = driver.Find<PlaygroundPopups>();
        driver.Click(popups.offline);
        driver.Press(Key.Escape);
        driver.Run(1);
        // The notice of the lost connection lies above the popups, and Escape must not reach
        // through to them.
        Assert.True(popups.IsOpen);
        driver.Find<UIManager>().ForceCloseAll();
        driver.Run(1);
        driver.Press(Key.Escape);
        Assert.Null(UIManager.Instance.CurrentOpenPopup);
    }

    [Fact]
    public void Enemies_of_the_playground_leave_what_their_kind_leaves()
    {
        using var driver = GameDriver.Start("scene-loot");
        Enemy[] foes = [.. driver.FindAll<Enemy>()];
        // The check below would pass for an empty list too.
        Assert.NotEmpty(foes);
        Assert.All(foes, static foe => Assert.Same(foe.entry, foe.enemyData));
    }

    [Fact]
    public void A_fallen_hero_stands_in_the_same_playground_again()
    {
        using var driver = GameDriver.Start("scene-cards");
        Player fallen = driver.Find<Player>();
        fallen.ForceKill();
        // Between the two heroes there may be none at all, so the wait asks for one that is there
        // and is another object.
        driver.StepUntil(() => driver.Game.Scenes.Find<Player>() is { } hero && hero != fallen, 10);
        Assert.Equal("scene-cards", driver.Game.Scenes.ActiveName);
    }

    [Fact]
    public void A_calm_room_leaves_no_garbage()
    {
        using var driver = GameDriver.Start("playground");
        // The dummies never rest.
        foreach (PlaygroundDummy dummy in driver.FindAll<PlaygroundDummy>())
            dummy.Object.Destroy();
        // What is made once at the start must be over before garbage is counted.
        driver.Run(5);
        Assert.Equal(0, Garbage.Of(() => driver.Run(2)));
    }
}
