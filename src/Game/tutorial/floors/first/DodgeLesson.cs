using System.Collections;
using Engine;

/// <summary>
/// The lesson on dodging: an enemy raises its claw, and time stands still until the hero steps aside.
/// </summary>
sealed class DodgeLesson(TutorialManager lessons, LessonHold hold)
{
    const float Near = 1.4f,
        NearSeconds = 0.2f,
        LongestWaitSeconds = 3,
        RaisedSeconds = 0.4f;

    public IEnumerator Run(TutorialStepData step, SceneObject? hero)
    {
        lessons.State.HasDodged = false;
        // The cell that will be hit turns red when the enemy begins its blow. Without that there is nothing to dodge.
        yield return Wait.While(
            static () => FindFoe() is { CurrentState: not CharacterState.Attacking },
            LongestWaitSeconds
        );
        yield return Wait.Seconds(RaisedSeconds);
        hold.StopTime();
        TutorialManager.FlushPlayerInputs();
        hold.Zoom(Near, NearSeconds);
        if (GameManager.Instance.ActivePlayer is { } player)
            hold.Lay(StillRoom.Make(player));
        yield return Wait.RealSeconds(NearSeconds);
        using var steering = new SteeringPresses();
        // Said as a remark: other lines show a key that ends them, which would look like the key to press now.
        Routine words = lessons.Run(
            Remarks.Co_Say(step.MessageOf(0), hero, step.place, seconds: float.PositiveInfinity)
        );
        try
        {
            yield return Co_StepAside(steering);
        }
        finally
        {
            words.Stop();
        }
        lessons.State.HasDodged = true;
        lessons.EndTutorialSequence();
    }

    /// <summary>An enemy that is awake in this room. On the first floor that is the one of the lesson.</summary>
    public static Enemy? FindFoe()
    {
        foreach (Enemy enemy in GameManager.Instance.CurrentRoom?.SpawnedEnemies ?? [])
            if (enemy is { IsAlive: true, IsDie: false, aiMachine.IsActiveAI: true })
                return enemy;
        return null;
    }

    IEnumerator Co_StepAside(SteeringPresses steering)
    {
        FixedCanvasManager.Instance.SetStatusAndHpAlpha(1);
        lessons.Screen.ShowHud();
        lessons.Screen.ShowGuide(TutorialBlockerUI.TutorialGuideType.KeyDown, isBlocking: false);
        hold.Allow(Direction.Down);
        while (!steering.HasBegun(Direction.Down))
            yield return null;
        lessons.Screen.HideGuide();
        hold.Lay(null);
        hold.LetTimeRun();
        yield return null;
        if (GameManager.Instance.ActivePlayer?.thisController is { } keys)
        {
            // The hero ignores keys while time stands still. So the press that has ended the wait is given to him now.
            keys.VirtualMoveStart(Direction.Down);
            hold.Free();
            yield return null;
            keys.VirtualMoveCancel(Direction.Down);
        }
    }
}
