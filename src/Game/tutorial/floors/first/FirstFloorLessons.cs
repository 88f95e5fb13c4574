using System.Collections;
using Engine;

/// <summary>The short lessons of the first floor. Those that take longer have classes of their own.</summary>
static class FirstFloorLessons
{
    const float LongestBlowSeconds = 1.5f;

    /// <summary>The step is done when it was read. The hero then presses the key by himself.</summary>
    public static IEnumerator BreakObstacle(TutorialManager lessons, LessonHold hold, TutorialStepData step, SceneObject? hero)
    {
        yield return lessons.Words.Co_Say(step, hero);
        hold.Allow(Direction.Up);
        lessons.EndTutorialSequence();
        lessons.Words.ShowGuide(TutorialBlockerUI.TutorialGuideType.KeyUp, isBlocking: false);
        using var steering = new SteeringPresses();
        while (!steering.HasBegun(Direction.Up, Direction.UpLeft, Direction.UpRight)) yield return null;
    }

    public static IEnumerator AfterBreakObstacle(TutorialManager lessons, TutorialStepData step, SceneObject? hero)
    {
        lessons.Lights.Hide(TutorialFloorTriggerType.Guide_Obstacle);
        TutorialManager.FlushPlayerInputs();
        yield return null;
        yield return lessons.Words.Co_SayAll(step, hero);
    }

    /// <summary>Once the blow has gone past, he says it in the middle of his fight and strikes back.</summary>
    public static IEnumerator AfterDodge(TutorialManager lessons, LessonHold hold, TutorialStepData step, SceneObject? hero)
    {
        for (double end = lessons.Clock.RealTime + LongestBlowSeconds; DodgeLesson.FindFoe() is { CurrentState: CharacterState.Attacking } && !lessons.Clock.IsRealOver(end);) yield return null;
        hold.Free();
        lessons.EndTutorialSequence();
        yield return lessons.Words.Co_SayInPassing(step, hero);
    }

    public static IEnumerator AfterFloorClear(TutorialManager lessons, TutorialStepData step, SceneObject? hero)
    {
        yield return lessons.Words.Co_SayAll(step, hero);
        lessons.Lights.Show(TutorialFloorTriggerType.Guide_FirstDoor);
    }
}
