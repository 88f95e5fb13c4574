using System.Collections;
using Engine;

/// <summary>
/// The lesson on dodging: an enemy raises its claw, and time stands still until the hero steps aside. A player who
/// leaves the red cell by himself has understood, whichever way he goes.
/// </summary>
sealed class DodgeLesson : TutorialStepData
{
    const float Near = 1.4f,
        NearSeconds = 0.2f,
        LongestWaitSeconds = 3,
        RaisedSeconds = 0.4f;

    /// <summary>An enemy is about to strike.</summary>
    public override bool WaitsForBlow => false;

    protected override int? MessageCount => 1;

    public override IEnumerator Teach(LessonHold hold, SceneObject? speaker)
    {
        Lessons.State.HasDodged = false;
        using SteeringPresses steering = new();
        // The cell that will be hit turns red when the enemy begins its blow. Without that there is nothing to dodge.
        yield return Wait.While(
            static () => FindFoe() is { CurrentState: not CharacterState.Attacking },
            LongestWaitSeconds
        );
        // Until now he was striking.
        steering.Forget();
        yield return Wait.While(() => FindOwnWay(steering) is null, RaisedSeconds);
        FixedCanvasManager.Instance.SetStatusAndHpAlpha(1);
        yield return FindOwnWay(steering) is { } way ? Co_Step(hold, way) : Co_Explain(hold, speaker, steering);
        Lessons.State.HasDodged = true;
        Lessons.EndTutorialSequence();
    }

    /// <summary>An enemy that is awake in this room. On the first floor that is the one of the lesson.</summary>
    public static Enemy? FindFoe()
    {
        foreach (Enemy enemy in GameManager.Instance.CurrentRoom?.SpawnedEnemies ?? [])
            if (enemy is { IsAlive: true, IsDie: false, aiMachine.IsActiveAI: true })
                return enemy;
        return null;
    }

    /// <summary>
    /// The way out of the red that the player has chosen before he could read which one is meant; null for none.
    /// </summary>
    static Direction? FindOwnWay(SteeringPresses steering)
    {
        for (Direction way = Direction.Up; way <= Direction.Right; way++)
            if (
                steering.HasBegun(way)
                && GameManager.Instance.ActivePlayer?.ThisGrid is { } cell
                && Character.Ahead(cell, way) is { IsFree: true } refuge
                && !Red.LiesOn(refuge)
            )
                return way;
        return null;
    }

    IEnumerator Co_Explain(LessonHold hold, SceneObject? speaker, SteeringPresses steering)
    {
        hold.StopTime();
        TutorialManager.FlushPlayerInputs();
        hold.Zoom(Near, NearSeconds);
        if (GameManager.Instance.ActivePlayer is { } player)
            hold.Lay(StillRoom.Make(player));
        yield return Wait.RealSeconds(NearSeconds);
        // Said as a remark: other lines show a key that ends them, which would look like the key to press now.
        Routine words = Lessons.Run(Remarks.Co_Say(MessageOf(0), speaker, place, seconds: float.PositiveInfinity));
        try
        {
            yield return Co_AwaitStep(hold, steering);
        }
        finally
        {
            words.Stop();
        }
    }

    static IEnumerator Co_AwaitStep(LessonHold hold, SteeringPresses steering)
    {
        Screen.ShowHud();
        Screen.ShowGuide(TutorialBlockerUI.TutorialGuideType.KeyDown, isBlocking: false);
        hold.Allow(Direction.Down);
        double readAt = Lessons.Clock.RealTime + LessonWords.FirstClickLockSeconds;
        Direction? way;
        while ((way = steering.HasBegun(Direction.Down) ? Direction.Down : FindOwnWay(steering)) is null)
        {
            yield return null;
            if (!Lessons.Clock.IsRealOver(readAt) || steering.HasBegun(Direction.Down))
                continue;
            // Whoever has read which way is meant, and goes another one, is shown the words again.
            if (steering.HasBegun(Direction.Up, Direction.Left, Direction.Right))
                Words.Nod();
            steering.Forget();
        }
        Screen.HideGuide();
        hold.Lay(null);
        hold.LetTimeRun();
        yield return null;
        yield return Co_Step(hold, way.Value);
    }

    /// <summary>
    /// The hero ignores keys during the lesson. So the press that has ended it is given to him now.
    /// </summary>
    static IEnumerator Co_Step(LessonHold hold, Direction way)
    {
        if (GameManager.Instance.ActivePlayer?.thisController is not { } keys)
            yield break;
        hold.Allow(way);
        keys.VirtualMoveStart(way);
        hold.Free();
        yield return null;
        keys.VirtualMoveCancel(way);
    }
}
