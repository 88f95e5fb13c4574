using Engine;
using Xunit;

/// <summary>Somebody who presses Escape at everything that a tour through the camp says or shows.</summary>
public sealed class TourEscapeTests
{
    /// <param name="led">How many things he is shown in screens that the lesson closes itself.</param>
    [Theory]
    [InlineData(TutorialStepType.CampWakeUp, 5)]
    [InlineData(TutorialStepType.HeroPickUp, 3)]
    [InlineData(TutorialStepType.AstraContentUnlock, 0)]
    public void Escape_takes_nothing_from_under_a_lesson(TutorialStepType tour, int led)
    {
        using GameDriver driver = GameDriver.Start("1.Game");
        driver.SignIn();
        driver.WaitForCamp();
        GameManager play = driver.Find<GameManager>();
        TutorialManager lessons = driver.Find<TutorialManager>();
        PopupCanvasManager hub = driver.Find<PopupCanvasManager>();
        WorldSpaceCanvasRoot bubbles = driver.Find<WorldSpaceCanvasRoot>();
        int ended = 0;
        // The hero comes back from a special mode, and the list of modes is still open.
        hub.OpenEventModePopup();
        driver.StepUntil(() => UIManager.Instance is { IsTransitioning: false, CurrentOpenPopup: EventModePopupUI }, 2);
        Assert.True(
            lessons.StartTutorialSequence(tour, play.ActivePlayer.Object, onComplete: () => ended++, forceStart: true)
        );
        driver.StepUntil(() => bubbles.HasActiveSpeechBubble || hub.systemMessageUI.IsShowing, 2);
        Assert.Null(UIManager.Instance.CurrentOpenPopup);
        // However long he reads, no button lies over the words.
        driver.Run(4);
        Assert.Equal(0, driver.Find<FixedCanvasManager>().canvasGroup.alpha);
        int kept = FollowWithEscape(driver, () => ended > 0);
        driver.Run(0.6f);
        Assert.Equal(
            (1, TutorialStepType.None, false, false, false),
            (
                ended,
                lessons.CurrentStep,
                bubbles.HasActiveSpeechBubble,
                hub.systemMessageUI.IsShowing,
                hub.tutorialBlocker.IsShown
            )
        );
        Assert.InRange(kept, led, 30);
        Assert.True(HasLearnt(driver.Find<SaveLoadDataManager>(), tour));
        if (UIManager.Instance.CurrentOpenPopup is SettingsPopupUI)
            driver.Press(Key.Escape); // His last one came after the lesson.
        driver.StepUntil(() => !play.InGamePlayPauseCheck() && UIManager.Instance.CurrentOpenPopup is null, 10);
        ExpectEscapeToClose(driver, Popups.Get<ShopUI>());
    }

    /// <summary>
    /// The lesson has heard a quick tap, but opens the shop only once he can have read the line: in front of the
    /// settings that he has called for meanwhile.
    /// </summary>
    [Theory]
    [InlineData(TutorialStepType.CampWakeUp)]
    [InlineData(TutorialStepType.HeroPickUp)]
    public void Whoever_presses_Escape_before_the_next_screen_opens_is_led_on_there(TutorialStepType tour)
    {
        using GameDriver driver = GameDriver.Start("1.Game");
        driver.SignIn();
        driver.WaitForCamp();
        TutorialManager lessons = driver.Find<TutorialManager>();
        Assert.True(
            lessons.StartTutorialSequence(tour, driver.Find<GameManager>().ActivePlayer.Object, forceStart: true)
        );
        var newcomer = new Newcomer(driver, new(1));
        newcomer.Until(() => driver.Game.Scenes.Find<ScreenPointer>() is { Found: not null }, 30);
        driver.Run(0.3f);
        driver.Click(driver.Game.Scenes.Find<ScreenPointer>().Found);
        driver.Press(Key.Escape);
        driver.StepUntil(() => UIManager.Instance.CurrentOpenPopup is ShopUI { canvasGroup.isLocked: false }, 3);
        Assert.True(Popups.Get<SettingsPopupUI>().IsOpen);
        newcomer.Until(() => !lessons.IsRunningSequence, 60);
        Assert.True(HasLearnt(driver.Find<SaveLoadDataManager>(), tour));
    }

    /// <summary>Follows the lesson, and presses Escape once at each new thing.</summary>
    /// <returns>How many were in a screen that could be kept from it.</returns>
    static int FollowWithEscape(GameDriver driver, Func<bool> hasEnded)
    {
        int kept = 0;
        var last = new Sight(0, 0, null, null);
        new Newcomer(driver, new(1)).Until(
            () =>
            {
                if (hasEnded())
                    return true;
                Sight now = Look(driver);
                if (now == last || now.Popup is SettingsPopupUI)
                    return false;
                last = now;
                if (IsKeptFromEscape(driver, now, hasEnded))
                    kept++;
                return false;
            },
            100
        );
        return kept;
    }

    static bool HasLearnt(SaveLoadDataManager save, TutorialStepType tour) =>
        tour switch
        {
            TutorialStepType.CampWakeUp => save.Server is { campWakeUpTutorialDone: true, equipment.Count: > 0 },
            TutorialStepType.HeroPickUp => save.GetCharacterProgress(PlayerType.Archer).isUnlocked,
            _ => save.Server.astraContentUnlockTutorialDone,
        };

    /// <summary>Escape closes each screen again once no lesson is told.</summary>
    static void ExpectEscapeToClose(GameDriver driver, PopupUI screen)
    {
        screen.Open();
        driver.Run(0.6f);
        driver.Press(Key.Escape);
        driver.StepUntil(() => !screen.IsOpen, 1);
    }

    static Sight Look(GameDriver driver) =>
        new(
            driver.Find<WorldSpaceCanvasRoot>().SpeechBubbleGeneration,
            driver.Find<PopupCanvasManager>().systemMessageUI.ShowGeneration,
            driver.Game.Scenes.Find<ScreenPointer>(),
            UIManager.Instance.CurrentOpenPopup
        );

    /// <summary>
    /// Presses Escape. Only a screen whose way out the lesson just shows may close. False when there was no screen.
    /// </summary>
    static bool IsKeptFromEscape(GameDriver driver, Sight now, Func<bool> hasEnded)
    {
        bool isWayOut = now.Popup?.closeButton is { } close && now.Pointer?.Found?.Object == close.Object;
        driver.Run(isWayOut ? 0.9f : 0.4f);
        PopupUI? shown = UIManager.Instance.CurrentOpenPopup;
        driver.Press(Key.Escape);
        driver.Run(0.1f);
        if (shown is not (ShopUI or EquipUI or CharacterSelectPopupUI) || hasEnded())
            return false;
        Assert.Equal(!isWayOut, shown.IsOpen);
        return true;
    }

    /// <summary>All that a tour says or shows at a time.</summary>
    sealed record Sight(int Bubble, int Message, ScreenPointer? Pointer, PopupUI? Popup);
}
