using System.Collections;
using Engine;

/// <summary>Hazel shows the hero the portal that leads on into the camp.</summary>
sealed class HazelPortalLesson : CampLesson
{
    public override bool? IsSaved => Save.IsDeathTutorialDone;

    public override IEnumerator Teach(LessonHold hold, SceneObject? speaker)
    {
        yield return Words.Co_SayAll(this, Find<Npc_Hazel>(speaker));
        GameManager.Instance.LessonRecords.FinishDeathLesson();
        KarmaShopPortal? portal = Game.Current.Scenes.Find<KarmaShopPortal>();
        CampGoals.ShowWay(portal?.Object);
        GoIfPressed(portal?.ThisGrid, hold);
    }
}
