using Engine;
using Xunit;

/// <summary>Somebody who has never played, up to his first lesson.</summary>
static class NewPlayer
{
    /// <summary>A page of the story takes no click for most of this time, so that it can be read.</summary>
    const float PageSeconds = 0.9f;

    public static readonly System.Numerics.Vector2 Middle = new(540, 900);

    /// <summary>Taps the story away, and chooses a hero.</summary>
    public static void ChooseHero(GameDriver driver, PlayerType hero = PlayerType.Warrior)
    {
        TransitionCanvasManager covers = driver.Find<TransitionCanvasManager>();
        driver.StepUntil(() => covers.IsFirstRunOpeningPlaying, 3);
        driver.Run(1.2f);
        driver.Tap(Middle);
        driver.StepUntil(() => covers.FirstCharacterSelectController is { IsActive: true }, 3);
        FirstCharacterSelectPopupController choice = covers.FirstCharacterSelectController;
        driver.Run(0.6f);
        foreach (Button button in WayThrough(choice, hero))
        {
            driver.Click(button);
            driver.Run(PageSeconds);
        }
        driver.StepUntil(() => !covers.IsFirstRunOpeningPlaying, 3);
    }

    /// <summary>The buttons that lead from the pages of the story to a hero, and on to the game.</summary>
    public static IReadOnlyList<Button> WayThrough(FirstCharacterSelectPopupController choice, PlayerType hero) =>
        [
            choice.advanceButton,
            choice.advanceButton,
            choice.advanceButton,
            hero == PlayerType.Mage ? choice.mageButton : choice.warriorButton,
            choice.yesButton,
            choice.advanceButton,
            choice.advanceButton,
        ];

    /// <summary>Shows the choice of a hero in a scene that doesn't begin with it.</summary>
    /// <param name="played">Ends with the choice.</param>
    public static FirstCharacterSelectPopupController OpenChoice(GameDriver driver, out Routine played)
    {
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        save.Server.tutorialDone = false;
        save.Local.initialCharacterSelected = false;
        FirstCharacterSelectPopupController choice = driver.Open<FirstCharacterSelectPopupController>();
        choice.Open(PlayerType.Warrior);
        played = choice.Run(choice.RunOpeningSequence());
        return choice;
    }

    /// <summary>Waits for a step, and taps all of its words away.</summary>
    public static void Listen(GameDriver driver, TutorialStepType step)
    {
        TutorialManager lessons = driver.Find<TutorialManager>();
        driver.StepUntil(() => lessons.CurrentStep == step, 12);
        for (int lines = 0; lessons.CurrentStep == step && lines < 20; lines++)
        {
            driver.Run(LessonWords.FirstClickLockSeconds + 0.1f);
            driver.Tap(Middle);
        }
    }

    /// <summary>Waits until the hero has said the line of a step.</summary>
    public static void Hear(GameDriver driver, TutorialStepType step)
    {
        TutorialManager lessons = driver.Find<TutorialManager>();
        driver.StepUntil(
            () => lessons.IsStepCompleted(step) && driver.Find<WorldSpaceCanvasRoot>().HasActiveSpeechBubble,
            12
        );
        Assert.False(lessons.IsRunningSequence);
    }

    /// <summary>Waits for that line and taps it away as soon as it may.</summary>
    public static void Read(GameDriver driver, TutorialStepType step)
    {
        TutorialManager lessons = driver.Find<TutorialManager>();
        WorldSpaceCanvasRoot bubbles = driver.Find<WorldSpaceCanvasRoot>();
        driver.StepUntil(
            () => (lessons.CurrentStep == step || lessons.IsStepCompleted(step)) && bubbles.HasActiveSpeechBubble,
            12
        );
        driver.Run(LessonWords.FirstClickLockSeconds + 0.05f);
        driver.Tap(Middle);
        // A remark stays for a while by itself.
        driver.StepUntil(() => !bubbles.HasActiveSpeechBubble, 2);
        // The pad comes back with the rest of the HUD.
        driver.Run(0.3f);
    }
}
