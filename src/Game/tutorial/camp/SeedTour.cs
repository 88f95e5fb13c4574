using System.Collections;
using Engine;

/// <summary>
/// The lesson on Astra: Zeriz sends the hero to Reni, who has planted a star that makes all heroes stronger.
/// </summary>
sealed class SeedTour(TutorialManager lessons)
{
    LessonWords Words => lessons.Words;
    LessonScreen Screen => lessons.Screen;

    public IEnumerator Run(TutorialStepData step, SceneObject? target)
    {
        yield return Tours.Co_ClearCamp();
        SceneObject? zeriz = CampLessons.Find<Npc_Zeriz>(target),
            reni = CampLessons.Find<Npc_Reni>(target);
        Screen.ShowBlocker(fadesHud: true);
        yield return Co_Say(step, 0, zeriz);
        yield return Co_Say(step, 1, reni);
        yield return Co_Say(step, 2, reni);
        Screen.FadeOutBlocker();
        yield return Tours.Co_ShowNews(static hub => hub.OpenTutorialAstraContentsPopup());
        Screen.ShowBlocker(fadesHud: true);
        yield return Co_Say(step, 3, reni);
        Screen.FadeOutBlocker();
        PopupCanvasManager.Instance.OpenAstraPopup();
        yield return Tours.Co_Read(Popups.Get<AstraPopupUI>());
        Screen.ShowBlocker(fadesHud: true);
        yield return Co_Say(step, 4, reni);
        GameManager.Instance.LessonRecords.FinishSeeds();
        lessons.EndTutorialSequence();
        FixedCanvasManager.Instance.RefreshCampPanelVisibility();
    }

    IEnumerator Co_Say(TutorialStepData step, int message, SceneObject? speaker)
    {
        yield return Words.Co_ShowAndWait(step, message, speaker);
        Words.HideLine();
    }
}
