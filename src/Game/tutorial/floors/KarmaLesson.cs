using System.Collections;
using Engine;

/// <summary>
/// Explains karma cards, which open by themselves afterwards, even if the lesson is cut short. Players who have missed
/// it on the first floors get it in their first run.
/// </summary>
sealed class KarmaLesson : TutorialStepData
{
    public static bool IsInNormalRun =>
        Save.CurrentGameMode == GameModeType.Normal
        && Save.CurrentStage is not (StageType.Tutorial or StageType.Camp)
        && Save.IsCampTutorialDone;

    public override bool CanBegin => base.CanBegin || (IsInNormalRun && !Save.IsKarmaTutorialDone);
    public override TaughtLesson Record => TaughtLesson.Karma;

    public override IEnumerator Teach(LessonHold hold, SceneObject? speaker)
    {
        hold.StopTime();
        Screen.ShowBlocker(fadesHud: false);
        yield return Words.Co_ShowAndWait(this, 0, null);
        Words.HideLine();
        yield return Screen.Co_TapGuide(TutorialBlockerUI.TutorialGuideType.CheckKarmaPoint);
        Screen.ShowBlocker(fadesHud: false);
        for (int message = 1; message < messages.Length; message++)
            yield return Words.Co_ShowAndWait(this, message, null);
        Words.HideLine();
        Lessons.EndTutorialSequence();
    }
}
