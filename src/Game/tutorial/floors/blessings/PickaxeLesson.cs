using System.Collections;
using Engine;

/// <summary>Speaks of the wall that takes a pickaxe to break, as long as it stands.</summary>
sealed class PickaxeLesson : TutorialStepData
{
    /// <summary>Whether the hero's room still has such a wall.</summary>
    public static bool IsWallLeft => GameManager.Instance.CurrentRoom?.Object.GetInChildren<Wall>() is not null;

    public override bool CanBegin => base.CanBegin && IsWallLeft;

    public override bool StopsHero => false;

    public override IEnumerator Teach(LessonHold hold, SceneObject? speaker)
    {
        FixedCanvasManager.Instance.SetAllSectionsAlpha(1);
        return base.Teach(hold, speaker);
    }
}
