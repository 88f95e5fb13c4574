using System.Numerics;
using Engine;
using Xunit;

public sealed class AstraPreviewTests
{
    /// <summary>Its arrow turns around, and the button must not turn out of a narrow window by that.</summary>
    [Fact]
    public void The_way_back_to_the_players_level_stays_in_its_place()
    {
        using var driver = GameDriver.Start("1.Game");
        driver.WaitForCamp();
        driver.Game.Screens.Window = new CanvasFit(720, 1280).Window;
        AstraPopupController plant = driver.OpenPopup<AstraPopupUI>().controller;
        driver.Click(plant.previewButton);
        driver.Run(1);
        AstraPreview all = plant.preview;
        ScrollView list = all.list.Object.Need<ScrollView>();
        // The player has no level yet, so he comes from above.
        list.MoveTo(Vector2.Zero);
        driver.Run(0.1f);
        Area button = all.jump.Object.Need<Box>().AreaOnCanvas;
        Assert.Equal((180, button), (all.jump.Object.LocalAngle, button.Cut(driver.Game.Screens.Window)));
        driver.Click(all.jump);
        driver.Run(1);
        Assert.False(all.jump.Object.IsOn);
    }
}
