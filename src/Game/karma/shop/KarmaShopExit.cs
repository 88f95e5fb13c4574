using Audio.BGM;
using Engine;

/// <summary>Ends a visit at Hazel's counter, and decides whether the player may go on.</summary>
static class KarmaShopExit
{
    public static void Leave()
    {
        PopupCanvasManager canvas = PopupCanvasManager.Instance;
        canvas.FindPopup<KarmaShopPopup>()?.Close();
        canvas.FindPopup<BlessRearrangePopup>()?.Object.Need<BlessRearrangeController>().Close();
        bool isFirstVisit = !SaveLoadDataManager.Instance.IsDeathTutorialDone;
        if (!isFirstVisit)
            Npc_Hazel.ResetOpenedShopThisVisitForAllInScene();
        if (GameManager.Instance.CurrentRoom?.Type != RoomType.KarmaShop)
            Bgm.Raise(BgmEvent.EnterCamp);
        // Only Hazel's own room has a portal.
        KarmaShopPortal? portal = Game.Current.Scenes.Find<KarmaShopPortal>();
        bool isTaught =
            isFirstVisit
            && TutorialManager.Instance.StartTutorialSequence(TutorialStepType.KarmaShopReturn, portal?.Object);
        // The end of the lesson opens the portal.
        if (isTaught)
            portal?.Lock();
        else if (portal is not null)
            ShowWayOut(portal);
    }

    static void ShowWayOut(KarmaShopPortal portal)
    {
        if (GameManager.Instance.ShouldUnlockKarmaShopPortal())
            portal.Unlock();
        else
            portal.Lock();
        CampGoals.ResumeAtHazel();
    }
}
