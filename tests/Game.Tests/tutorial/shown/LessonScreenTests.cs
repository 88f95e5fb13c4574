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

    /// <summary>By keys he may only be on his way to the button at which it points.</summary>
    [Fact]
    public void Who_steers_on_the_screen_has_seen_a_picture_that_no_lesson_shows()
    {
        using GameDriver driver = GameDriver.Start("ground");
        LessonScreen screen = driver.Find<TutorialManager>().Screen;
        for (int times = 0; times < 2; times++)
        {
            screen.ShowGuideSimple(TutorialBlockerUI.TutorialGuideType.RemoveCurse);
            driver.Press(Key.D);
            driver.Run(0.1f);
            Assert.True(screen.IsStandaloneGuideActive);
            Game.Own<ScreenPresses>().TellSent(Direction.Right);
            Assert.False(screen.IsStandaloneGuideActive);
        }
    }
}
