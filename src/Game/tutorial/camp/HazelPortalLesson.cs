using System.Collections;
using Engine;

/// <summary>Hazel shows the hero the portal that leads on into the camp.</summary>
sealed class HazelPortalLesson : CampLesson
{
    public override bool? IsSaved => Save.IsDeathTutorialDone;

    public override IEnumerator Teach(LessonHold hold, SceneObject? speaker)
    {
        yield return Words.Co_SayAll(this, Find<Npc_Hazel>(speaker));
        // The lesson on waking up in the camp comes next.
        Save.Server.campWakeUpTutorialDone = false;
        Save.Server.deathTutorialStarted = false;
        GameManager.Instance.LessonRecords.Finish(TaughtLesson.Fallen);
        KarmaShopPortal? portal = Game.Current.Scenes.Find<KarmaShopPortal>();
        CampGoals.ShowWay(portal?.Object);
        GoIfPressed(portal?.ThisGrid, hold);
    }
}
