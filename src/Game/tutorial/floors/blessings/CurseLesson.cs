using System.Collections;
using Engine;
using Guide = TutorialBlockerUI.TutorialGuideType;

/// <summary>
/// Explains a curse over the open board. The last picture stays until the player breaks the curse.
/// </summary>
sealed class CurseLesson : BoardLesson
{
    protected override int Blessing => TaughtBlessings.Cursed;

    public override IEnumerator Teach(LessonHold hold, SceneObject? speaker)
    {
        yield return base.Teach(hold, speaker);
        Lessons.ShowGuideSimple(Guide.RemoveCurse);
    }

    protected override IEnumerator Explain()
    {
        yield return Screen.Co_ShowGuideAndWait(Guide.NoticeCurse);
        yield return Words.Co_SayAll(this, null);
    }
}
