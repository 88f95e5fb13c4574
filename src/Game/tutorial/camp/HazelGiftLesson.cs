using System.Collections;
using Engine;

/// <summary>Hazel offers the hero what he can have for his karma, and her shop opens.</summary>
sealed class HazelGiftLesson : CampLesson
{
    public override bool? IsSaved => Save.IsDeathTutorialDone;

    public override IEnumerator Teach(LessonHold hold, SceneObject? speaker)
    {
        CampGoals.ShowWay(null);
        yield return Words.Co_SayAll(this, Find<Npc_Hazel>(speaker));
        PopupCanvasManager.Instance.OpenKarmaShop();
    }
}
