using Engine;

/// <summary>How far the run has come; in a special mode, its level. The camp has no floors.</summary>
public sealed class FloorDisplayUI : Component
{
    public required Text floorText;

    static bool IsStageDataReady =>
        SaveLoadDataManager.Instance.CurrentStage is not StageType.None
        && StageManager.Instance.ActiveStageData?.roomSequence is { Count: > 0 };

    static bool IsSeen =>
        !StageManager.Instance.IsInCampMode
        && SaveLoadDataManager.Instance.CurrentStage != StageType.Camp
        && GameManager.Instance.CurrentRoom?.Type is not (RoomType.Lobby or RoomType.KarmaShop)
        && (DungeonEntryUiDataProvider.TryGetCurrentSpecialDungeonHudMode(out _) || IsStageDataReady);

    protected override void Enabled()
    {
        EventManager events = EventManager.Instance;
        events.OnRoomEnter += RoomChanged;
        events.OnRoomStart += RoomChanged;
        HiddenMineLocalState.OnFloorProgressChanged += UpdateFloorText;
        DungeonEntryUiDataProvider.RunWhenLocalizationReady(UpdateFloorText);
    }

    protected override void Disabled()
    {
        EventManager events = EventManager.Instance;
        events.OnRoomEnter -= RoomChanged;
        events.OnRoomStart -= RoomChanged;
        HiddenMineLocalState.OnFloorProgressChanged -= UpdateFloorText;
    }

    protected override void Update() => Object.Need<Group>().ShowAt(IsSeen ? 1 : 0);

    void RoomChanged(Room room) => UpdateFloorText();

    void UpdateFloorText()
    {
        StageManager stage = StageManager.Instance;
        if (DungeonEntryUiDataProvider.TryGetCurrentSpecialDungeonHudMode(out GameModeType mode))
            floorText.WriteBy(() => DungeonEntryUiDataProvider.GetLocalizedSpecialDungeonLevelLine(mode));
        else if (IsStageDataReady)
            floorText.Value = $"{stage.GetDisplayedCurrentFloor()} / {stage.GetDisplayedTotalFloors()}";
    }
}
