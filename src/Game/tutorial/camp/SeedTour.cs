using System.Collections;
using Engine;

/// <summary>
/// The lesson on Astra: Zeriz sends the hero to Reni, who has planted a star that makes all heroes stronger.
/// </summary>
sealed class SeedTour(TutorialManager lessons)
{
    LessonWords Words => lessons.Words;

    public IEnumerator Run(TutorialStepData step, SceneObject? target)
    {
        yield return Tours.Co_ClearCamp();
        SceneObject? zeriz = CampLessons.Find<Npc_Zeriz>(target),
            reni = CampLessons.Find<Npc_Reni>(target);
        Words.ShowBlocker(fadesHud: true);
        yield return Co_Say(step, 0, zeriz);
        yield return Co_Say(step, 1, reni);
        yield return Co_Say(step, 2, reni);
        Words.FadeOutBlocker();
        yield return Tours.Co_ShowNews(static hub => hub.OpenTutorialAstraContentsPopup());
        Words.ShowBlocker(fadesHud: true);
        yield return Co_Say(step, 3, reni);
        Words.FadeOutBlocker();
        PopupCanvasManager.Instance.OpenAstraPopup();
        yield return Tours.Co_Read(PopupCanvasManager.Instance.FindPopup<AstraPopupUI>());
        Words.ShowBlocker(fadesHud: true);
        yield return Co_Say(step, 4, reni);
        GameManager.Instance.LessonRecords.FinishSeeds();
        lessons.EndTutorialSequence();
        FixedCanvasManager.Instance.RefreshCampPanelVisibility();
    }

    /// <summary>Says nothing when the step has fewer lines.</summary>
    IEnumerator Co_Say(TutorialStepData step, int message, SceneObject? speaker)
    {
        if (message >= step.messages.Length)
            yield break;
        yield return Words.Co_ShowAndWait(step, message, speaker);
        Words.HideLine();
    }
}
