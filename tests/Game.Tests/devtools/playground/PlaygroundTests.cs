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
        Assert.True(popups.IsOpen);
        driver.Find<UIManager>().ForceCloseAll();
        driver.Run(1);
        driver.Press(Key.Escape);
        Assert.Null(UIManager.Instance.CurrentOpenPopup);
    }

    [Fact]
    public void Whoever_falls_by_the_sword_leaves_what_he_carries()
    {
        using var driver = GameDriver.Start("scene-loot");
        driver.Run(0.5f);
        foreach (Enemy foe in driver.FindAll<Enemy>())
            driver.Fell(foe);
        driver.Run(0.5f);
        Assert.NotEmpty(driver.FindAll<ItemEntity>());
    }

    [Fact]
    public void A_calm_room_leaves_no_garbage()
    {
        using var driver = GameDriver.Start("playground");
        // The dummies never rest.
        foreach (PlaygroundDummy dummy in driver.FindAll<PlaygroundDummy>())
            dummy.Object.Destroy();
        driver.Run(5);
        Assert.Equal(0, Garbage.Of(() => driver.Run(2)));
    }
}
