using System.Collections;
using Engine;

/// <summary>The hero sees the camp for the first time, and a light leads to its fire.</summary>
sealed class ArrivalLesson : CampLesson
{
    public override bool? IsSaved => Save.IsCampBonfireInteractCompleted;

    public override IEnumerator Teach(LessonHold hold, SceneObject? speaker)
    {
        FixedCanvasManager.Instance.SetRootAlpha(0);
        yield return Words.Co_SayAll(this, speaker);
        GoIfPressed(Game.Current.Scenes.Find<CampFire>()?.ThisGrid, hold);
    }
}
