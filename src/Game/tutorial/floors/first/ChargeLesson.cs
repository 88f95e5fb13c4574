using System.Collections;
using Engine;

/// <summary>
/// Teaches the player to hold a key and then let go of it, which uses the hero's skill. He tries until it works. If he
/// can't find out how, he may walk up to the enemy and strike it instead.
/// </summary>
sealed class ChargeLesson : TutorialStepData
{
    const float LongestSkillSeconds = 1,
        LostSeconds = 20;

    /// <summary>Nothing else is allowed, so whatever the hero does is his skill.</summary>
    static bool IsUsingSkill =>
        GameManager.Instance.ActivePlayer?.CurrentState
            is not (null or CharacterState.Idle or CharacterState.Moving or CharacterState.Casting);

    protected override int? MessageCount => 1;

    public override IEnumerator Teach(LessonHold hold, SceneObject? speaker)
    {
        yield return null;
        CampGoals.ShowWay(null);
        Lessons.EndTutorialSequence();
        ReachMarks? marks = ReachMarks.Make(GameManager.Instance.ActivePlayer);
        // Said as a remark: other lines show a key that ends them, which would look like the key to hold.
        Routine words = Lessons.Run(Remarks.Co_Say(MessageOf(0), speaker, place, seconds: float.PositiveInfinity));
        try
        {
            yield return Co_Practise(hold);
        }
        finally
        {
            words.Stop();
            marks?.Object.Destroy();
        }
    }

    static IEnumerator Co_Practise(LessonHold hold)
    {
        TutorialManager.FlushPlayerInputs();
        hold.Allow(Direction.Up, PlayerController.ActionType.HoldAndRelease);
        using var steering = new SteeringPresses();
        PopupCanvasManager.Instance.ShowTutorialMilestone("lesson.hold");
        Screen.ShowGuide(TutorialBlockerUI.TutorialGuideType.SkillPress, isBlocking: false);
        // The player may have begun to hold it while he was still reading.
        GameManager.Instance.ActivePlayer?.thisController.TakeUpPress();
        // In game time, which stands still while he has a screen open.
        double lostAt = Lessons.Clock.Time + LostSeconds;
        while (true)
        {
            while (!steering.HasEnded(Direction.Up))
            {
                if (Lessons.Clock.IsOver(lostAt) && !steering.HasBegun(Direction.Up))
                {
                    hold.Free();
                    Lessons.ShowMilestone(TutorialMilestoneType.SkillActive);
                    yield break;
                }
                yield return null;
            }
            steering.Forget();
            // The skill doesn't fly when the player has let go too early: then he tries again.
            bool hasFlown = false;
            double end = Lessons.Clock.RealTime + LongestSkillSeconds;
            while (!hasFlown && !Lessons.Clock.IsRealOver(end) && !steering.HasBegun(Direction.Up))
            {
                yield return null;
                hasFlown = IsUsingSkill;
            }
            if (hasFlown)
                break;
            PopupCanvasManager.Instance.ShowTutorialMilestone("lesson.longer");
        }
        Lessons.HideMilestone();
        PopupCanvasManager.Instance.tutorialMilestoneUI.Forget();
    }
}
