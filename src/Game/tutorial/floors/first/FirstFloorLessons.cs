using System.Collections;
using Engine;

/// <summary>The short lessons of the first floor. Those that take longer have classes of their own.</summary>
static class FirstFloorLessons
{
    const float LongestBlowSeconds = 1.5f;

    /// <summary>Teaches to break an obstacle. The key for it works while the hero still speaks.</summary>
    public static IEnumerator BreakObstacle(
        TutorialManager lessons,
        LessonHold hold,
        TutorialStepData step,
        SceneObject? hero
    )
    {
        yield return null;
        hold.Allow(Direction.Up);
        lessons.EndTutorialSequence();
        lessons.Remarks.Say(step, hero);
        lessons.Screen.ShowGuide(TutorialBlockerUI.TutorialGuideType.KeyUp, isBlocking: false);
        using var steering = new SteeringPresses();
        while (!steering.HasBegun(Direction.Up, Direction.UpLeft, Direction.UpRight))
            yield return null;
    }

    public static IEnumerator AfterBreakObstacle(
        TutorialManager lessons,
        LessonHold hold,
        TutorialStepData step,
        SceneObject? hero
    )
    {
        lessons.Lights.Hide(TutorialFloorTriggerType.Guide_Obstacle);
        return lessons.Remarks.Co_Teach(hold, step, hero);
    }

    /// <summary>Lets an arrow lead to the enemy that is left.</summary>
    public static IEnumerator AfterEnemyKill(
        TutorialManager lessons,
        LessonHold hold,
        TutorialStepData step,
        SceneObject? hero
    )
    {
        Enemy? left = GameManager.Instance.CurrentRoom?.SpawnedEnemies.FirstOrDefault(static foe =>
            foe is { IsAlive: true, IsDie: false }
        );
        CampGoals.ShowWay(left?.Object);
        return lessons.Remarks.Co_Teach(hold, step, hero);
    }

    /// <summary>Lets the hero speak in the middle of his fight, once the blow has gone past him.</summary>
    public static IEnumerator AfterDodge(
        TutorialManager lessons,
        LessonHold hold,
        TutorialStepData step,
        SceneObject? hero
    )
    {
        yield return Wait.While(
            static () => DodgeLesson.FindFoe() is { CurrentState: CharacterState.Attacking },
            LongestBlowSeconds
        );
        yield return lessons.Remarks.Co_Teach(hold, step, hero);
    }
}
