using System.Collections;
using Engine;

/// <summary>Speaks of blessings before the player sees the board for the first time.</summary>
sealed class BlessingLesson : TutorialStepData
{
    /// <summary>A player who has broken the wall already is led back to the altar that he has missed.</summary>
    public override (TutorialMilestoneType Milestone, TutorialFloorTriggerType Light) Goal =>
        PickaxeLesson.IsWallLeft ? base.Goal : (TutorialMilestoneType.GoToAlter, TutorialFloorTriggerType.None);

    public override IEnumerator Teach(LessonHold hold, SceneObject? speaker) =>
        Words.Co_SayAll(this, speaker, afterFirst: static () =>
        {
            FixedCanvasManager.Instance.SetKarmaAlpha(1);
            FixedCanvasManager.Instance.SetBlessInventoryAlpha(1);
        });
}
