/*
 * Checks the button that skips the lessons: it fades out while karma cards are open, and it takes
 * two presses, neither too close together nor too far apart, to leave for the camp. A press made
 * before a change of rooms doesn't count in the next one. After a skip, clock, HUD, routines and
 * save data must be as in normal play.
 */
using Engine;
using Xunit;

public sealed class TutorialSkipFloatingUITests : OnFirstFloor
{
    /// <summary>Karma cards have a way past them, which could be mistaken for the way past the lessons.</summary>
    [Fact]
    public void The_way_past_the_lessons_rests_while_karma_cards_lie_open()
    {
        Group skip = Driver.Find<TutorialSkipFloatingUI>().canvasGroup;
        Assert.Equal(1, skip.alpha);
        Driver
            .Find<PopupCanvasManager>()
            .OpenKarmaSelectPopup(null, [KarmaManager.CreateSkipKarmaChoice()], null, null);
        Driver.Run(0.1f);
        Assert.Equal(0, skip.alpha);
        Popups.Get<KarmaSelectUI>().Close();
        Driver.Run(1);
        Assert.Equal(1, skip.alpha);
    }

    /// <summary>Time stands still in the middle of a dodge.</summary>
    [Fact]
    public void Skipping_in_a_dodge_leads_into_the_camp_and_gives_everything_back()
    {
        BeginLesson(TutorialStepType.EnemyEncounter);
        // Waits for the moment in which the clock is stopped, so the skip has to work, and later
        // to restore the scale, from there.
        Driver.StepUntil(() => Driver.Game.Clock.Scale == 0, 6);
        Driver.Run(0.5f);
        TutorialSkipFloatingUI skip = Driver.Find<TutorialSkipFloatingUI>();
        // A press that was meant for the room, and a double click.
        Driver.Click(skip.skipButton);
        // The second click of a double click must not confirm the first.
        Driver.Click(skip.skipButton);
        Driver.Run(6);
        // After six seconds the first press has lapsed, so this one counts as a first press again
        // and the state stays Tutorial.
        Driver.Click(skip.skipButton);
        Driver.Run(0.5f);
        Assert.Equal(GameManager.GameState.Tutorial, Play.CurrentState);
        // Real time is measured because the game's clock has a scale of 0 here.
        double pressed = Driver.Game.Clock.RealTime;
        Driver.Click(skip.skipButton);
        Driver.StepUntil(() => Whereabouts.IsInCamp, 3);
        Assert.InRange(Driver.Game.Clock.RealTime - pressed, 0, 3);
        NewPlayer.Listen(Driver, TutorialStepType.CampArrival);
        Driver.Run(1);
        Assert.Equal(
            (1f, 1f, false, true),
            (
                Driver.Game.Clock.Scale,
                HudAlpha,
                Lessons.HasRoutine,
                Driver.Find<SaveLoadDataManager>().Server.tutorialDone
            )
        );
        // Inactive objects are searched as well, so the still room must be gone and not merely
        // hidden.
        Assert.Null(Driver.Game.Scenes.Find<StillRoom>(alsoInactive: true));
    }

    /// <summary>Both may have been meant for the room.</summary>
    [Fact]
    public void A_press_in_one_room_and_one_in_the_next_skip_nothing()
    {
        FixedCanvasManager hud = Driver.Find<FixedCanvasManager>();
        Driver.Click(hud.tutorialSkip.skipButton);
        hud.SuspendTutorialSkipForElevatorTransition();
        Driver.Run(0.5f);
        hud.ShowTutorialSkip();
        Driver.Run(0.5f);
        // Only about a second after the first press, this would confirm it if the change of rooms
        // hadn't cleared it.
        Driver.Click(hud.tutorialSkip.skipButton);
        Driver.Run(3);
        Assert.Equal(GameManager.GameState.Tutorial, Play.CurrentState);
        // Three seconds after the press in this room the second one still confirms, while six
        // seconds were too long in the test above.
        Driver.Click(hud.tutorialSkip.skipButton);
        Driver.StepUntil(() => Whereabouts.IsInCamp, 3);
    }
}
