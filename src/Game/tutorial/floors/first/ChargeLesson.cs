using System.Collections;
using Engine;

/// <summary>
/// Teaches the player to hold a key and then let go of it, which uses the hero's skill. He tries until it works. If he
/// can't find out how, he may walk up to the enemy and strike it instead.
/// </summary>
sealed class ChargeLesson(TutorialManager lessons, LessonHold hold)
{
    const float LongestSkillSeconds = 1,
        LostSeconds = 20;

    bool _hasFlown;

    public IEnumerator Run(TutorialStepData step, SceneObject? hero)
    {
        yield return null;
        CampGoals.ShowWay(null);
        lessons.EndTutorialSequence();
        ReachMarks? marks = ReachMarks.Make(GameManager.Instance.ActivePlayer);
        // Said as a remark: other lines show a key that ends them, which would look like the key to hold.
        Routine words = lessons.Run(Remarks.Co_Say(step.MessageOf(0), hero, step.place, seconds: LostSeconds));
        try
        {
            yield return Co_Practise();
        }
        finally
        {
            words.Stop();
            marks?.Object.Destroy();
        }
    }

    IEnumerator Co_Practise()
    {
        TutorialManager.FlushPlayerInputs();
        hold.MayCharge = true;
        hold.Allow(Direction.Up, PlayerController.ActionType.HoldAndRelease);
        using var steering = new SteeringPresses();
        PopupCanvasManager.Instance.ShowTutorialMilestone("lesson.hold");
        lessons.Screen.ShowGuide(TutorialBlockerUI.TutorialGuideType.SkillPress, isBlocking: false);
        // The player may have begun to hold the key while he was still reading. That counts.
        if (Game.Of<PlayerInputAction>().Move.Way.Y > 0)
            GameManager.Instance.ActivePlayer?.thisController.VirtualMoveStart(Direction.Up);
        double lostAt = lessons.Clock.RealTime + LostSeconds;
        while (!_hasFlown)
        {
            while (!steering.HasEnded(Direction.Up))
            {
                if (lessons.Clock.IsRealOver(lostAt) && !steering.HasBegun(Direction.Up))
                {
                    hold.Free();
                    lessons.ShowMilestone(TutorialMilestoneType.SkillActive);
                    yield break;
                }
                yield return null;
            }
            steering.Forget();
            yield return Co_WatchSkill(steering);
            if (!_hasFlown)
                PopupCanvasManager.Instance.ShowTutorialMilestone("lesson.longer");
        }
        lessons.HideMilestone();
        PopupCanvasManager.Instance.tutorialMilestoneUI.Forget();
    }

    /// <summary>
    /// Waits for the skill to fly. It doesn't when the player has let go too early: then he tries again.
    /// </summary>
    IEnumerator Co_WatchSkill(SteeringPresses steering)
    {
        double end = lessons.Clock.RealTime + LongestSkillSeconds;
        while (!_hasFlown && !lessons.Clock.IsRealOver(end) && !steering.HasBegun(Direction.Up))
        {
            yield return null;
            // Nothing else is allowed, so whatever he does is his skill.
            CharacterState? now = GameManager.Instance.ActivePlayer?.CurrentState;
            _hasFlown = now is not (null or CharacterState.Idle or CharacterState.Moving or CharacterState.Casting);
        }
    }
}
