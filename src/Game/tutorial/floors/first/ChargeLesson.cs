using System.Collections;
using Engine;

/// <summary>Hold, then let go. The hero tries until his skill flies; taps don't end it.</summary>
sealed class ChargeLesson(TutorialManager lessons, LessonHold hold)
{
    const float LongestSkillSeconds = 1;

    public IEnumerator Run(TutorialStepData step, SceneObject? hero)
    {
        CampGoals.ShowWay(null);
        ReachMarks? marks = ReachMarks.Make(GameManager.InstanceOrNone?.ActivePlayer);
        try { yield return Co_Practise(step, hero); }
        finally { marks?.Object.Destroy(); }
    }

    IEnumerator Co_Practise(TutorialStepData step, SceneObject? hero)
    {
        yield return lessons.Words.Co_Say(step, hero);
        lessons.EndTutorialSequence();
        TutorialManager.FlushPlayerInputs();
        lessons.MayCharge = true;
        hold.Allow(Direction.Up, PlayerController.ActionType.HoldAndRelease);
        using var steering = new SteeringPresses();
        PopupCanvasManager.InstanceOrNone?.ShowTutorialMilestone("lesson.hold");
        lessons.Words.ShowGuide(TutorialBlockerUI.TutorialGuideType.SkillPress, isBlocking: false);
        for (bool isDone = false; !isDone;)
        {
            steering.Forget();
            while (!steering.HasEnded(Direction.Up)) yield return null;
            // Let go too early, nothing flies, and he holds it again.
            for (double end = lessons.Clock.RealTime + LongestSkillSeconds; !isDone && !lessons.Clock.IsRealOver(end) && !steering.HasBegun(Direction.Up);)
            {
                yield return null;
                // Nothing else is allowed, so whatever he does is his skill.
                isDone = GameManager.InstanceOrNone?.ActivePlayer is { CurrentState: not (CharacterState.Idle or CharacterState.Moving or CharacterState.Casting) };
            }
            if (!isDone) PopupCanvasManager.InstanceOrNone?.ShowTutorialMilestone("lesson.longer");
        }
    }
}
