using Engine;
using Xunit;

public sealed class KeyGuideTests
{
    [Fact]
    public void The_letter_of_a_key_is_larger_in_a_wide_window()
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver
            .Find<PopupCanvasManager>()
            .tutorialBlocker.ShowGuide(TutorialBlockerUI.TutorialGuideType.KeyUp, isBlocking: false);
        driver.Press(Key.W);
        Box cap = driver.Game.Scenes.Find<KeyGuide>().cap;
        Assert.Equal((1, 1.4f, 1), (ScaleIn(1080, 1920), ScaleIn(1280, 720), ScaleIn(1080, 1920)));

        float ScaleIn(int width, int height)
        {
            driver.Game.Screens.Window = new CanvasFit(width, height).Window;
            driver.Run(0.1f);
            Assert.True(cap.IsActive);
            return cap.Object.LocalScale.X;
        }
    }
}
