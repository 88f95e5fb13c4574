using System.Collections;
using Engine;

/// <summary>
/// The lessons on karma and its cards. Players who have missed them on the first floors get them in their first run.
/// </summary>
static class KarmaLessons
{
    /// <summary>Explains the cards, which open by themselves afterwards, even if the lesson is cut short.</summary>
    public static IEnumerator Karma(TutorialManager lessons, LessonHold hold, TutorialStepData step)
    {
        LessonWords words = lessons.Words;
        LessonScreen screen = lessons.Screen;
        hold.StopTime();
        screen.ShowBlocker(fadesHud: false);
        yield return words.Co_ShowAndWait(step, 0, null);
        words.HideLine();
        yield return screen.Co_TapGuide(TutorialBlockerUI.TutorialGuideType.CheckKarmaPoint);
        screen.ShowBlocker(fadesHud: false);
        for (int message = 1; message < step.messages.Length; message++)
            yield return words.Co_ShowAndWait(step, message, null);
        words.HideLine();
        GameManager.Instance.LessonRecords.FinishKarma();
        lessons.EndTutorialSequence();
    }

    public static IEnumerator AfterKarma(
        TutorialManager lessons,
        LessonHold hold,
        TutorialStepData step,
        SceneObject? hero
    )
    {
        lessons.Lights.Show(TutorialFloorTriggerType.Guide_AfterAlter2);
        return lessons.Remarks.Co_Teach(hold, step, hero);
    }
}
