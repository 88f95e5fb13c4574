using Engine;

/// <summary>How far the run has come; in a special mode, its level. The camp has no floors.</summary>
public sealed class FloorDisplayUI : Component
{
    public required Text floorText;

    Group? _displayGroup;

    static bool IsStageDataReady =>
        SaveLoadDataManager.InstanceOrNone is { CurrentStage: not StageType.None }
        && StageManager.InstanceOrNone?.ActiveStageData?.roomSequence is { Count: > 0 };

    protected override void Created() => _displayGroup = Object.Get<Group>() ?? Object.Add(new Group());

    protected override void Enabled()
    {
        if (EventManager.Instance is { } events)
        {
            events.OnRoomEnter += RoomChanged;
            events.OnRoomStart += RoomChanged;
        }
        DungeonEntryUiDataProvider.RunWhenLocalizationReady(UpdateFloorText);
    }

    protected override void Disabled()
    {
        if (!EventManager.TryGetInstance(out EventManager? events))
            return;
        events.OnRoomEnter -= RoomChanged;
        events.OnRoomStart -= RoomChanged;
    }

    protected override void Update()
    {
        if (_displayGroup is not { } group || GameManager.InstanceOrNone is not { } game)
            return;
        bool isSeen = IsSeen(game);
        (group.alpha, group.isLocked, group.letsThrough) = (isSeen ? 1 : 0, !isSeen, !isSeen);
    }

    static bool IsSeen(GameManager game) =>
        game.CurrentState != GameManager.GameState.Camp
        && StageManager.InstanceOrNone is not { IsInCampMode: true }
        && SaveLoadDataManager.InstanceOrNone?.CurrentStage != StageType.Camp
        && game.CurrentRoom?.roomData?.roomType is not (RoomType.Lobby or RoomType.KarmaShop)
        && (DungeonEntryUiDataProvider.TryGetCurrentSpecialDungeonHudMode(out _) || IsStageDataReady);

    void RoomChanged(Room? room) => UpdateFloorText();

    void UpdateFloorText()
    {
        if (DungeonEntryUiDataProvider.TryGetCurrentSpecialDungeonHudMode(out GameModeType mode))
            floorText.WriteBy(() => DungeonEntryUiDataProvider.GetLocalizedSpecialDungeonLevelLine(mode));
        else if (IsStageDataReady && StageManager.InstanceOrNone is { } stage)
            floorText.Value = $"{stage.GetDisplayedCurrentFloor()} / {stage.GetDisplayedTotalFloors()}";
    }
}
