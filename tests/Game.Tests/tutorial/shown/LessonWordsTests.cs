using Engine;
using Xunit;

public sealed class LessonWordsTests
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

    /// <summary>Or the game would wait for a tap, and nobody would know.</summary>
    [Fact]
    public void A_line_without_its_speaker_is_shown_as_a_message()
    {
        using GameDriver driver = GameDriver.Start("ground");
        TutorialStepData step = new() { stepType = TutorialStepType.CampArrival, messages = ["lesson.camp"] };
        TutorialManager lessons = driver.Find<TutorialManager>();
        Routine said = lessons.Run(lessons.Words.Co_ShowAndWait(step, 0, null));
        driver.Run(0.5f);
        Assert.True(driver.Find<PopupCanvasManager>().systemMessageUI.IsShowing);
        Assert.False(said.HasEnded);
    }
}
