/*
 * Runs the Astra lesson as one coroutine, each step waiting for the one before. Zeriz speaks
 * first, then Reni, with the news and the Astra popup opened between her lines. The sequence ends
 * only after the last line.
 */
using System.Collections;
using Engine;

/// <summary>
/// The lesson on Astra: Zeriz sends the hero to Reni, who has planted a star that makes all heroes stronger.
/// </summary>
sealed class SeedTour : CampLesson
{
    public override TaughtLesson Record => TaughtLesson.Astra;
    /// <summary>
    /// Matches messages 0 to 4, which Teach says by number.
    /// </summary>
    protected override int? MessageCount => 5;

    public override IEnumerator Teach(LessonHold hold, SceneObject? speaker)
    {
        yield return Tours.Co_ClearCamp();
        SceneObject? zeriz = Find<Npc_Zeriz>(speaker),
            reni = Find<Npc_Reni>(speaker);
        Screen.ShowBlocker(fadesHud: true);
        yield return Co_Say(0, zeriz);
        yield return Co_Say(1, reni);
        yield return Co_Say(2, reni);
        Screen.FadeOutBlocker();
        yield return Tours.Co_ShowNews(static hub => hub.OpenTutorialAstraContentsPopup());
        Screen.ShowBlocker(fadesHud: true);
        yield return Co_Say(3, reni);
        Screen.FadeOutBlocker();
        PopupCanvasManager.Instance.OpenAstraPopup();
        // A popup left open is closed after 120 seconds, so the last line still comes.
        yield return Tours.Co_Read(Popups.Get<AstraPopupUI>());
        Screen.ShowBlocker(fadesHud: true);
        yield return Co_Say(4, reni);
        Lessons.EndTutorialSequence();
        FixedCanvasManager.Instance.RefreshCampPanelVisibility();
    }

    IEnumerator Co_Say(int message, SceneObject? speaker)
    {
        yield return Words.Co_ShowAndWait(this, message, speaker);
        Words.HideLine();
    }
}
