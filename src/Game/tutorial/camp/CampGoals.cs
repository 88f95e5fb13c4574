using Engine;

/// <summary>What is left to do in the first camp: take a blessing at its statue, then leave through the gate. Words and an arrow say so.</summary>
public static class CampGoals
{
    const string Statue = "Tutorial_Guide_GoddessStatue", Gate = "Tutorial_Guide_NextArea";

    static GameManager? Play => GameManager.InstanceOrNone;

    public static void ShowStatue()
    {
        PopupCanvasManager.InstanceOrNone?.ShowTutorialMilestone(Statue);
        if (Play?.ActivePlayer?.exitDirectionGuide is not { } guide) return;
        guide.HideElevator();
        guide.ShowBlessing(FindAltar()?.Object);
    }

    public static void ShowGate()
    {
        PopupCanvasManager.InstanceOrNone?.ShowTutorialMilestone(Gate);
        if (Play?.ActivePlayer?.exitDirectionGuide is not { } guide) return;
        guide.HideBlessing();
        guide.ShowElevator(FindGate()?.Object);
    }

    /// <summary>An arrow leads there. Null for none.</summary>
    public static void ShowWay(SceneObject? goal) => Play?.ActivePlayer?.exitDirectionGuide?.ShowElevator(goal);

    /// <summary>For whoever comes back before he has left once.</summary>
    public static void Resume()
    {
        if (SaveLoadDataManager.InstanceOrNone is not { IsCampTutorialDone: false, IsCampBonfireInteractCompleted: true, Progress.campTempleBlessingConsumedThisCycle: var wasBlessed }) return;
        if (wasBlessed) ShowGate();
        else ShowStatue();
    }

    /// <summary>One that still has its blessing, here before anywhere else.</summary>
    static BlessingAltarController? FindAltar()
    {
        if (Play?.CurrentRoom?.Object.GetInChildren<BlessingAltarController>(alsoInactive: true) is { HasDirectionGuideTarget: true } near) return near;
        var all = new List<BlessingAltarController>();
        Game.Current.Tree.Root.GetAllInChildren(all);
        return all.Find(static altar => altar.HasDirectionGuideTarget);
    }

    static Portal? FindGate()
    {
        foreach (SceneObject? place in (ReadOnlySpan<SceneObject?>)[Play?.CurrentRoom?.Object, Game.Current.Tree.Root])
        {
            var ways = new List<Portal>();
            place?.GetAllInChildren(ways, alsoInactive: place != Game.Current.Tree.Root);
            if (ways.Find(static way => way.Type is PortalType.ToNextFloor or PortalType.ToNextStage) is { } gate) return gate;
        }
        return null;
    }
}
