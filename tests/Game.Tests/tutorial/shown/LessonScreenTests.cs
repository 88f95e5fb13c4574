using Engine;
using Xunit;

public sealed class LessonScreenTests
{
    /// <summary>Or the game would stay half dark.</summary>
    [Theory]
    [InlineData(TutorialBlockerUI.TutorialGuideType.None, false)]
    [InlineData(TutorialBlockerUI.TutorialGuideType.KeyUp, true)]
    public void Only_a_picture_that_exists_keeps_the_screen_from_fading_out(
        TutorialBlockerUI.TutorialGuideType guide,
        bool isKept
    )
    {
        using GameDriver driver = GameDriver.Start("ground");
        LessonScreen screen = driver.Find<TutorialManager>().Screen;
        screen.ShowBlocker(fadesHud: false);
        driver.Run(0.5f);
        screen.FadeOutBlocker();
        driver.Run(0.2f);
        screen.ShowGuide(guide, isBlocking: false);
        driver.Run(0.5f);
        Assert.Equal(isKept, LessonScreen.Blocker.IsShown);
    }
}
