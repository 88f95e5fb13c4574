using Engine;

/// <summary>
/// Shows the hero where to go when a fight is won: to the next floor, and to an altar that still has its blessing.
/// </summary>
public sealed class DirectionGuideController : Component
{
    /// <summary>The hero has reached the altar when he is this many cells away from it.</summary>
    const int BeforeAltar = 2;

    /// <summary>
    /// A player who has taken this many blessings knows how altars work. He is only reminded that there is one left.
    /// </summary>
    const int EnoughBlessings = 3;

    public required ExitDirectionGuide exitDirectionGuide;

    Ref<BlessingAltarController> _trackedAltar;

    /// <summary>Whether the goal that is shown is the altar.</summary>
    bool _isAltarGoal;

    /// <summary>Lets an arrow lead to an altar that still has its blessing, if the room has one.</summary>
    public void LeadToAltar()
    {
        _trackedAltar = GameManager.Instance.CurrentRoom is { } room
            ? BlessingAltarController.FindUnused(room)
            : default;
        exitDirectionGuide.ShowBlessing(_trackedAltar.Now?.Object);
    }

    protected override void Enabled()
    {
        EventManager events = EventManager.Instance;
        events.OnRoomStart += Begin;
        events.OnRoomCleared += Show;
        events.OnRoomExit += End;
    }

    protected override void Disabled()
    {
        EventManager events = EventManager.Instance;
        events.OnRoomStart -= Begin;
        events.OnRoomCleared -= Show;
        events.OnRoomExit -= End;
        Hide();
    }

    protected override void Update()
    {
        if (_trackedAltar.Now is not { } altar)
            return;
        if (altar.HasConsumedBlessing)
        {
            _trackedAltar = default;
            exitDirectionGuide.HideBlessing();
            ForgetGoal();
        }
        else if (
            Object.Need<Player>().ThisGrid is { } hero
            && altar.GuideGrid is { } goal
            && GridRepository.Instance.GetManhattanDistance(hero, goal) <= BeforeAltar
        )
            PopupCanvasManager.InstanceOrNone?.tutorialMilestoneUI.ReachAltar();
    }

    void Begin(Room room)
    {
        // The goals of the camp and of the lessons may have begun already.
        if (SaveLoadDataManager.Instance.CurrentStage is not (StageType.Camp or StageType.Tutorial))
            Hide();
        // The player may have cleared the room before he closed the game.
        if (GameManager.Instance.CurrentRoom is { Records.IsCleared: true } cleared)
            Show(cleared);
    }

    void End(Room room) => Hide();

    void Hide()
    {
        _trackedAltar = default;
        exitDirectionGuide.HideAll();
        ForgetGoal();
    }

    void ForgetGoal()
    {
        if (_isAltarGoal)
            PopupCanvasManager.InstanceOrNone?.tutorialMilestoneUI.ForgetAltar();
        _isAltarGoal = false;
    }

    void Show(RoomController cleared)
    {
        if (
            !cleared.IsCombatRoomType
            || GameManager.Instance.ActivePlayer?.Object != Object
            || SaveLoadDataManager.Instance.CurrentStage is StageType.Camp
            || !SaveLoadDataManager.Instance.ActiveRun.runInProgress
        )
            return;
        exitDirectionGuide.ShowElevator(FindExit(cleared));
        LeadToAltar();
        // Newcomers would leave through the open gate and miss the altar.
        if (!FirstRuns.AreNow || _trackedAltar.Now is null)
            return;
        _isAltarGoal = true;
        PopupCanvasManager.InstanceOrNone?.ShowTutorialMilestone(
            SaveLoadDataManager.Instance.Server.discoveredBlessingItemIds.Count < EnoughBlessings
                ? TutorialMilestoneType.GoToAlter
                : TutorialMilestoneType.GetBless
        );
    }

    static SceneObject? FindExit(RoomController room)
    {
        foreach (Portal way in room.portals)
            // A way to another stage doesn't count.
            if (way is { IsAlive: true, Type: PortalType.ToNextFloor })
                return way.Object;
        return null;
    }
}
