/*
 * Plays the waking scene and then waits until the player has steered. Teach blocks the screen and
 * hides the HUD, then lets Co_WakeUp run to its end before it frees the hold, brings the HUD back
 * and ends the tutorial sequence. Co_WaitForSteps comes last, so the hero is already free while it
 * watches the steering. A press cuts short the stage of the waking that is running, not the whole
 * scene.
 */
using System.Collections;
using Audio.BGM;
using Engine;

/// <summary>
/// The very first lesson: the hero wakes up in his cell, faster if the player presses something, and learns to walk.
/// </summary>
sealed class WakingLesson : TutorialStepData
{
    const float Near = 1.4f,
        DarkSeconds = 2,
        OpenSeconds = 2,
        RisingSeconds = 2,
        HurriedSeconds = 0.25f;

    protected override int? MessageCount => 1;

    public override IEnumerator Teach(LessonHold hold, SceneObject? speaker)
    {
        Screen.ShowBlocker(fadesHud: false);
        FixedCanvasManager hud = FixedCanvasManager.Instance;
        hud.SetRootAlpha(0);
        hud.SetAllSectionsAlpha(0);
        yield return Co_WakeUp(hold, GameManager.Instance.ActivePlayer, TransitionCanvasManager.Instance);
        hud.ShowTutorialSkip();
        hold.Free();
        hud.FadeRightGroupTo(1, 0);
        hud.SetMenuGroupAlpha(1);
        Lessons.EndTutorialSequence();
        Lessons.Remarks.Say(this, speaker);
        Screen.ShowGuide(TutorialBlockerUI.TutorialGuideType.KeyUp, isBlocking: false);
        yield return Co_WaitForSteps();
    }

    static IEnumerator Co_WakeUp(LessonHold hold, Player? hero, TransitionCanvasManager covers)
    {
        // The music begins here only if the first-run opening hasn't been played.
        if (!covers.HasPlayedFirstRunOpening)
            Bgm.Raise(BgmEvent.EnterTutorial);
        hold.Zoom(Near, 0);
        // The finally block also runs if the routine is disposed halfway, so the hero doesn't stay
        // in his waking pose and the cover's dark state is reset.
        try
        {
            hero?.PlayWakeUpSequence(0);
            covers.IsDarkEmpty = true;
            using var press = new AnyPress();
            using (covers.Hold())
            {
                covers.EnsureFadeCover();
                covers.FlushPendingStageAnnounce();
                yield return press.OrAfter(DarkSeconds);
            }
            // Forgets a press made in the dark, so that the check of IsThere below only sees one
            // made while the cover opens.
            press.Forget();
            covers.Uncover(TransitionType.Fade, duration: OpenSeconds);
            yield return press.OrAfter(OpenSeconds);
            // A press, say, 0.5 seconds into the 2-second fade starts a new fade of 0.25 seconds,
            // which is waited out in full.
            if (press.IsThere)
            {
                covers.Uncover(TransitionType.Fade, duration: HurriedSeconds);
                yield return Wait.RealSeconds(HurriedSeconds);
            }
            press.Forget();
            hero?.PlayWakeUpSequence(1);
            hold.RestoreZoom(RisingSeconds);
            yield return press.OrAfter(RisingSeconds);
        }
        finally
        {
            if (hero is { IsAlive: true })
                hero.FinishWakeUpSequence();
            if (covers.IsAlive)
                covers.IsDarkEmpty = false;
        }
    }

    static IEnumerator Co_WaitForSteps()
    {
        using var steering = new SteeringPresses();
        while (
            !steering.HasBegun(
                Direction.Up,
                Direction.UpLeft,
                Direction.UpRight,
                Direction.Left,
                Direction.Right,
                Direction.Down
            )
        )
            yield return null;
        // The player knows how to walk now, so he gets his next goal.
        Lessons.ShowMilestone(TutorialMilestoneType.BreakObstacle);
        // Left, right or down end the first wait, but not this one: it needs one of the three
        // upward directions.
        while (!steering.HasBegun(Direction.Up, Direction.UpLeft, Direction.UpRight))
            yield return null;
    }
}
