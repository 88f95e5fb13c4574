using Engine;

/// <summary>
/// Shows new players where to go next in the camp, with words and an arrow: to Hazel and her portal, then to the statue
/// for a blessing, then to the gate.
/// </summary>
public static class CampGoals
{
    const string Statue = "Tutorial_Guide_GoddessStatue",
        Gate = "Tutorial_Guide_NextArea";

    static GameManager Play => GameManager.Instance;

    /// <summary>True for newcomers, in a game that has lessons.</summary>
    static bool IsLed => !TutorialManager.IsTaught(false) && NewThings.IsNewcomer;

    /// <summary>
    /// The server may say only now that he is no newcomer any more. Whom an arrow leads to the statue goes on to the
    /// gate all the same, or it would stay there.
    /// </summary>
    static bool IsAtStatue => PopupCanvasManager.Instance.tutorialMilestoneUI.GetCurrentStageClearQuestKey() == Statue;

    public static void ShowStatue()
    {
        Tell(Statue);
        Play.ActivePlayer?.exitDirectionGuide.Goals = (Elevator: null, Blessing: FindAltar()?.Object);
    }

    public static void ShowGate()
    {
        Tell(Gate);
        Play.ActivePlayer?.exitDirectionGuide.Goals = (Elevator: FindGate()?.Object, Blessing: null);
    }

    /// <summary>Leads to the gate, when the player wants something that can only be done in a run.</summary>
    public static void ShowWayToGate() => ShowWay(FindGate()?.Object);

    /// <summary>Lets an arrow lead to that goal; null for no arrow.</summary>
    public static void ShowWay(SceneObject? goal) => Play.ActivePlayer?.exitDirectionGuide.ShowElevator(goal);

    /// <summary>Shows the next goal in the camp to players who haven't left it often.</summary>
    public static void Resume()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        bool needsGoal = !save.IsCampTutorialDone || IsLed || IsAtStatue;
        if (!save.IsCampBonfireInteractCompleted || !needsGoal)
            return;
        if (save.Progress.campTempleBlessingConsumedThisCycle)
            ShowGate();
        else
            ShowStatue();
    }

    /// <summary>
    /// Shows the next goal in Hazel's room to players whom no lesson leads there: her portal, or Hazel herself until it
    /// opens.
    /// </summary>
    public static void ResumeAtHazel()
    {
        if (!IsLed || Play.CurrentRoom?.Object is not { } room)
            return;
        SceneObject? wayOut = room.GetInChildren<KarmaShopPortal>(alsoInactive: true) is { IsOpen: true } portal
            ? portal.Object
            : null;
        PopupCanvasManager.Instance.ShowTutorialMilestone(
            wayOut is null ? TutorialMilestoneType.TalkHazel : TutorialMilestoneType.KarmaShopExit
        );
        ShowWay(wayOut ?? room.GetInChildren<Npc_Hazel>()?.Object);
    }

    /// <summary>
    /// Shows a goal in large letters, but only once, and not over an open screen. The HUD shows it in any case.
    /// </summary>
    static void Tell(string goal)
    {
        PopupCanvasManager canvas = PopupCanvasManager.Instance;
        if (UIManager.Instance.CurrentOpenPopup is null && Game.Own<Told>().Goals.Add(goal))
            canvas.ShowTutorialMilestone(goal);
        else
            canvas.tutorialMilestoneUI.Keep(goal);
    }

    /// <summary>Finds an altar that still has its blessing, preferably in this room.</summary>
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

    static Portal? FindGate() =>
        FindGateIn(Play.CurrentRoom?.Object, alsoInactive: true)
        ?? FindGateIn(Game.Current.Tree.Root, alsoInactive: false);

    static Portal? FindGateIn(SceneObject? place, bool alsoInactive)
    {
        var ways = new List<Portal>();
        place?.GetAllInChildren(ways, alsoInactive);
        return ways.Find(static way => way.Type is PortalType.ToNextFloor or PortalType.ToNextStage);
    }

    sealed class Told
    {
        public readonly HashSet<string> Goals = [];
    }
}
