using Engine;

/// <summary>
/// What is left to do at home, as long as somebody is new: Hazel and her portal, then a blessing at the statue, then
/// the gate. Words and an arrow say so.
/// </summary>
public static class CampGoals
{
    const string Statue = "Tutorial_Guide_GoddessStatue",
        Gate = "Tutorial_Guide_NextArea";

    static GameManager Play => GameManager.Instance;

    /// <summary>Where nobody is taught, nobody is led.</summary>
    static bool IsLed => !TutorialManager.IsTaught(false) && NewThings.IsNewcomer;

    public static void ShowStatue()
    {
        Tell(Statue);
        if (Play.ActivePlayer?.exitDirectionGuide is not { } guide)
            return;
        guide.HideElevator();
        guide.ShowBlessing(FindAltar()?.Object);
    }

    public static void ShowGate()
    {
        Tell(Gate);
        if (Play.ActivePlayer?.exitDirectionGuide is not { } guide)
            return;
        guide.HideBlessing();
        guide.ShowElevator(FindGate()?.Object);
    }

    /// <summary>Into a run, for whatever is done there.</summary>
    public static void ShowWayToGate() => ShowWay(FindGate()?.Object);

    /// <summary>An arrow leads there. Null for none.</summary>
    public static void ShowWay(SceneObject? goal) => Play.ActivePlayer?.exitDirectionGuide?.ShowElevator(goal);

    /// <summary>In the camp, for whoever hasn't left it once, or not often.</summary>
    public static void Resume()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        bool isLed = !save.IsCampTutorialDone || IsLed;
        if (!save.IsCampBonfireInteractCompleted || !isLed)
            return;
        if (save.Progress.campTempleBlessingConsumedThisCycle)
            ShowGate();
        else
            ShowStatue();
    }

    /// <summary>Beside Hazel's stall, once she has been met. Who has karma to spend goes to her first.</summary>
    public static void ResumeAtHazel()
    {
        if (!IsLed || !SaveLoadDataManager.Instance.IsDeathTutorialDone || Play.CurrentRoom?.Object is not { } room)
            return;
        bool isOpen = room.GetInChildren<KarmaShopPortal>(alsoInactive: true) is { IsOpen: true };
        PopupCanvasManager.Instance.ShowTutorialMilestone(
            isOpen ? TutorialMilestoneType.KarmaShopExit : TutorialMilestoneType.TalkHazel
        );
        ShowWay(isOpen ? room.GetInChildren<KarmaShopPortal>()?.Object : room.GetInChildren<Npc_Hazel>()?.Object);
    }

    /// <summary>In large letters once, and never over an open screen.</summary>
    static void Tell(string goal)
    {
        PopupCanvasManager canvas = PopupCanvasManager.Instance;
        if (UIManager.Instance.CurrentOpenPopup is null && Play.Arrival.News.Tell(goal))
            canvas.ShowTutorialMilestone(goal);
        else
            canvas.tutorialMilestoneUI.Keep(goal);
    }

    /// <summary>An altar that still has its blessing, here before anywhere else.</summary>
    static BlessingAltarController? FindAltar()
    {
        if (
            Play.CurrentRoom?.Object.GetInChildren<BlessingAltarController>(alsoInactive: true) is
            { HasDirectionGuideTarget: true } near
        )
            return near;
        var all = new List<BlessingAltarController>();
        Game.Current.Tree.Root.GetAllInChildren(all);
        return all.Find(static altar => altar.HasDirectionGuideTarget);
    }

    static Portal? FindGate()
    {
        foreach (SceneObject? place in (ReadOnlySpan<SceneObject?>)[Play.CurrentRoom?.Object, Game.Current.Tree.Root])
        {
            var ways = new List<Portal>();
            place?.GetAllInChildren(ways, alsoInactive: place != Game.Current.Tree.Root);
            if (ways.Find(static way => way.Type is PortalType.ToNextFloor or PortalType.ToNextStage) is { } gate)
                return gate;
        }
        return null;
    }
}
