/*
 * Checks what a lesson puts on the screen and what takes it away again: the dark blocker, the
 * speech bubble and the pictures that guide the hand. The tests reach the lesson through the
 * TutorialManager of a started scene and let time pass between the calls, since fading and popups
 * take a while.
 */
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
        // The picture is asked for 0.2 seconds into the fade. KeyUp must stop it; None shows
        // nothing, so the blocker still goes.
        screen.FadeOutBlocker();
        driver.Run(0.2f);
        screen.ShowGuide(guide, isBlocking: false);
        driver.Run(0.5f);
        Assert.Equal(isKept, LessonScreen.Blocker.IsShown);
    }

    /// <summary>Else his clicks there would only lead the lesson on, behind his back.</summary>
    [Fact]
    public void Whatever_the_settings_open_lies_before_the_words_of_a_lesson()
    {
        using GameDriver driver = GameDriver.Start("1.Game");
        driver.SignIn();
        driver.WaitForCamp();
        TutorialManager lessons = driver.Find<TutorialManager>();
        lessons.StartTutorialSequence(
            TutorialStepType.CampWakeUp,
            driver.Find<GameManager>().ActivePlayer.Object,
            forceStart: true
        );
        driver.StepUntil(static () => WorldSpaceCanvasRoot.Instance.HasActiveSpeechBubble, 5);
        driver.Run(2);
        // The line is noted before the popups open, to show that none of the clicks moved the
        // lesson on.
        int line = lessons.Words.Index;
        driver.Press(Key.Escape);
        driver.Run(0.6f);
        driver.Click(Popups.Get<SettingsPopupUI>().languageButton);
        driver.Run(0.6f);
        SettingsLanguagePopup languages = Popups.Get<SettingsLanguagePopup>();
        Assert.True(languages.IsOpen);
        driver.Click(languages.closeButton!);
        driver.Run(0.6f);
        Assert.Equal((false, line), (languages.IsOpen, lessons.Words.Index));
    }

    /// <summary>By keys he may only be on his way to the button at which it points.</summary>
    [Fact]
    public void Who_steers_on_the_screen_has_seen_a_picture_that_no_lesson_shows()
    {
        using GameDriver driver = GameDriver.Start("ground");
        LessonScreen screen = driver.Find<TutorialManager>().Screen;
        // The second round shows that the picture can come back after it was dismissed.
        for (int times = 0; times < 2; times++)
        {
            screen.ShowGuideSimple(TutorialBlockerUI.TutorialGuideType.RemoveCurse);
            driver.Press(Key.D);
            driver.Run(0.1f);
            Assert.True(screen.IsStandaloneGuideActive);
            // The key press alone left the picture standing. It goes when ScreenPresses is told
            // that a direction was sent.
            Game.Own<ScreenPresses>().TellSent(Direction.Right);
            Assert.False(screen.IsStandaloneGuideActive);
        }
    }
}
