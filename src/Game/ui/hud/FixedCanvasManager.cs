using Engine;

/// <summary>
/// The HUD, in the camp and in runs. Other code turns to this class for all that it needs of the HUD; most members only
/// lead to one of the parts below.
/// </summary>
public sealed partial class FixedCanvasManager : Singleton<FixedCanvasManager>
{
    /// <summary>Fades and locks all of it.</summary>
    public required Group canvasGroup;

    /// <summary>Gauges and signs that belong to neither panel.</summary>
    public required Group underGroup;
    public required HudPanels panels;
    public required HudFeedback feedback;
    public required BossBar bossBar;
    public required CampStagePanel stagePanel;
    public required GoalLine goal;
    public required SpecialExits exits;
    public required RaidClock raidClock;
    public required TutorialSkipFloatingUI tutorialSkip;
    public required Box cheatInvincibilityHudRoot;

    public CampPanelController Camp => panels.campPanelRoot.Object.Need<CampPanelController>();
    BattlePanelController Battle => panels.battlePanelRoot;

    protected override void Enabled() => EventManager.Instance.OnRoomStart += RoomStarted;

    protected override void Disabled() => EventManager.Instance.OnRoomStart -= RoomStarted;

    /// <summary>The bar of a boss is seen only in his own room.</summary>
    void RoomStarted(Room room) =>
        SetBossHpVisible(room.roomType == RoomType.Boss && !GameManager.Instance.IsCharacterPracticeActive);
}
