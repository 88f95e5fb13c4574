using Engine;

/// <summary>How far the run has come. The camp has no floors.</summary>
public sealed class FloorDisplayUI : Component
{
    public required Text floorText;

    Group Group => Object.Get<Group>() ?? Object.Add(new Group());

    static bool IsInRun => GameManager.Instance is { CurrentState: not GameManager.GameState.Camp, CurrentRoom: var room } && room?.roomData?.roomType is not (RoomType.Lobby or RoomType.KarmaShop)
        && SaveLoadDataManager.Instance?.CurrentStage is { } stage and not (StageType.None or StageType.Camp) && StageManager.Instance?.ActiveStageData?.roomSequence is { Count: > 0 };

    protected override void Enabled()
    {
        if (EventManager.Instance is { } events)
        {
            events.OnRoomEnter += RoomChanged;
            events.OnRoomStart += RoomChanged;
        }
        RoomChanged(null);
    }

    protected override void Disabled()
    {
        if (!EventManager.TryGetInstance(out EventManager? events)) return;
        events.OnRoomEnter -= RoomChanged;
        events.OnRoomStart -= RoomChanged;
    }

    protected override void Update() => Group.alpha = IsInRun ? 1 : 0;

    void RoomChanged(Room? room)
    {
        if (IsInRun && StageManager.Instance is { } stage) floorText.Value = $"{stage.GetDisplayedCurrentFloor()} / {stage.GetDisplayedTotalFloors()} F";
    }
}
