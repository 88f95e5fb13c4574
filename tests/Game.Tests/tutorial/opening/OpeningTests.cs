/*
 * Plays the first run of the scene "1.Game" and checks how the story, the choice of a hero and the
 * first lessons follow on each other, and who is spared them. A GameDriver moves the clock by
 * hand: StepUntil waits for a state within a limit of seconds, Run lets time pass, and the tests
 * then read TransitionCanvasManager, GameManager and the save. The tests about coming back hand
 * one ForgetfulFiles to two drivers in turn; the first has to save and be disposed before the
 * second starts.
 */
using Engine;
using Xunit;

public sealed class OpeningTests
{
    [Fact]
    public void The_story_can_be_skipped_after_a_moment_and_is_told_once()
    {
        using var driver = GameDriver.Start("1.Game", teaches: true);
        TransitionCanvasManager covers = driver.Find<TransitionCanvasManager>();
        driver.StepUntil(() => covers.IsFirstRunOpeningPlaying, 3);
        // At 0.3 seconds a tap must not skip yet. The second one, a full second later, does.
        driver.Run(0.3f);
        // The tap that has brought him here.
        driver.Tap(NewPlayer.Middle);
        driver.Run(1);
        Assert.Null(covers.FirstCharacterSelectController);
        Assert.InRange(driver.Find<OpeningFilm>().skip.alpha, 0, 0.9f);
        driver.Tap(NewPlayer.Middle);
        driver.StepUntil(() => covers.FirstCharacterSelectController is not null, 2);
        Assert.Equal(
            (true, false, true),
            (covers.WasFirstRunOpeningSkipped, covers.IsFirstRunOpeningPending, covers.HasPlayedFirstRunOpening)
        );
        // A second request is turned down, because the story counts as played even though it was
        // skipped.
        Assert.False(covers.TryPlayFirstRunOpening(TransitionType.Fade, false));
    }

    [Fact]
    public void The_night_above_the_gate_clears_up_however_the_height_of_the_window_is_rounded()
    {
        using var driver = GameDriver.Start("1.Game", teaches: true);
        // 563 to 1000 is nearly 9 to 16, which would need a width of 562.5, so whole pixels can't
        // meet that ratio exactly.
        driver.Game.Screens.Window = new CanvasFit(563, 1000).Window;
        driver.StepUntil(() => driver.Find<TransitionCanvasManager>().IsFirstRunOpeningPlaying, 3);
        driver.Run(7);
        Assert.Equal(0, driver.Find<OpeningFilm>().gate.shade.tint.A);
    }

    [Fact]
    public void A_developer_may_leave_the_lessons_out()
    {
        using var driver = GameDriver.Start("1.Game", teaches: true, isDeveloper: true);
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        FirstLessons lessons = driver.Find<GameManager>().FirstLessons;
        // Being a developer is not enough: the lessons are due until the setting is on and
        // ExcuseVeterans has run.
        Assert.True(lessons.AreDue(save));
        CheatSettings.SkipTutorial = true;
        lessons.ExcuseVeterans(save);
        Assert.Equal((false, true), (lessons.AreDue(save), save.Server.campTutorialDone));
    }

    [Fact]
    public void Whoever_watches_and_reads_it_all_steers_after_45_seconds()
    {
        using var driver = GameDriver.Start("1.Game", teaches: true);
        TransitionCanvasManager covers = driver.Find<TransitionCanvasManager>();
        driver.StepUntil(() => covers.IsFirstRunOpeningPlaying, 3);
        double began = driver.Game.Clock.RealTime;
        driver.StepUntil(() => covers.FirstCharacterSelectController is not null, 20);
        Assert.InRange(driver.Game.Clock.RealTime - began, OpeningFilm.Seconds, OpeningFilm.Seconds + 1.5);
        Assert.False(covers.WasFirstRunOpeningSkipped);
        FirstCharacterSelectPopupController choice = covers.FirstCharacterSelectController;
        driver.Run(0.5f);
        foreach (Button read in NewPlayer.WayThrough(choice, PlayerType.Mage))
        {
            driver.Run(2.5f);
            // A sign is seen on pages that wait for a tap.
            Assert.Equal(read == choice.advanceButton, choice.waits.IsActive);
            driver.Click(read);
            driver.Run(0.4f);
        }
        NewPlayer.Read(driver, TutorialStepType.WakeUp);
        // Counted from the start of the film, so a longer film, another page or slower words in
        // WakeUp all use up the same 45 seconds.
        Assert.InRange(driver.Game.Clock.RealTime - began, 40, 45);
    }

    /// <summary>The panel takes all keys, so the developer must see it.</summary>
    [Fact]
    public void The_developer_panel_lies_in_front_of_the_story()
    {
        using var driver = GameDriver.Start("1.Game", teaches: true, isDeveloper: true);
        TransitionCanvasManager covers = driver.Find<TransitionCanvasManager>();
        driver.StepUntil(() => covers.IsFirstRunOpeningPlaying, 3);
        // A key pressed sooner might be ignored, as an early tap is, so the story gets 1.3 seconds
        // first.
        driver.Run(1.3f);
        driver.Press(Key.Space);
        driver.StepUntil(() => covers.FirstCharacterSelectController is { waits.IsActive: true }, 5);
        driver.Press(Key.F1);
        driver.Run(0.5f);
        // Asks what lies uppermost in the middle of the screen. If nothing lies there the result
        // is null, and the test fails too.
        Assert.NotNull(driver.Game.Screens.Under(NewPlayer.Middle)?.GetInParents<CheatScreen>());
    }

    [Fact]
    public void Without_its_pictures_the_lesson_begins_at_once()
    {
        using var driver = GameDriver.Start("1.Game", teaches: true);
        Newcomer.SkipStory(driver);
        TutorialManager lessons = driver.Find<TutorialManager>();
        driver.StepUntil(() => lessons.CurrentStep == TutorialStepType.WakeUp, 3);
        driver.StepUntil(() => !driver.Find<TransitionCanvasManager>().IsCovered, 6);
    }

    [Theory]
    [InlineData(false, GameManager.GameState.Tutorial)]
    [InlineData(true, GameManager.GameState.Camp)]
    public void Who_quits_before_the_first_lift_begins_anew_and_behind_it_in_the_camp(
        bool isBehindLift,
        GameManager.GameState expected
    )
    {
        var disk = new ForgetfulFiles();
        using (var driver = GameDriver.Start("1.Game", files: disk, teaches: true))
        {
            NewPlayer.ChooseHero(driver, PlayerType.Mage);
            NewPlayer.Read(driver, TutorialStepType.WakeUp);
            if (isBehindLift)
            {
                GameManager play = driver.Find<GameManager>();
                // He is put into the lift without walking. Single also demands that the room has
                // exactly one portal.
                play.CurrentRoom.portals.Single().OnCharacterEnter(play.ActivePlayer);
                // Saved during the transition, the game might not yet count as being in the camp.
                driver.StepUntil(() => !play.onTransition, 10);
            }
            driver.Find<SaveLoadDataManager>().SaveGame();
            // The second driver reads the same files, so the saving has to be over before this one
            // is disposed.
            driver.FinishSaving();
        }
        using var again = GameDriver.Start("1.Game", files: disk, teaches: true);
        again.Run(1);
        Assert.Equal(
            (expected, !isBehindLift),
            (again.Find<GameManager>().CurrentState, again.Find<TransitionCanvasManager>().IsFirstRunOpeningPlaying)
        );
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(1, true)]
    public void Who_has_played_before_there_were_lessons_knows_them_all(int deaths, bool knowsAll)
    {
        var disk = new ForgetfulFiles();
        using (var driver = GameDriver.Start("1.Game", files: disk))
        {
            driver.Run(1);
            // The number of deaths is what tells a veteran: with 0 he starts in the tutorial, with
            // 1 in the camp.
            driver.Find<SaveLoadDataManager>().Server.deathCount = deaths;
            driver.Find<SaveLoadDataManager>().SaveGame();
            driver.FinishSaving();
        }
        using var again = GameDriver.Start("1.Game", files: disk, teaches: true);
        again.Run(1);
        ServerAuthorityData known = again.Find<SaveLoadDataManager>().Server;
        // All four records must be set for this to be true; for a newcomer one missing record is
        // enough.
        Assert.Equal(
            knowsAll,
            known is { tutorialDone: true, campTutorialDone: true, deathTutorialDone: true, karmaTutorialDone: true }
        );
        Assert.Equal(
            knowsAll ? GameManager.GameState.Camp : GameManager.GameState.Tutorial,
            again.Find<GameManager>().CurrentState
        );
    }
}
