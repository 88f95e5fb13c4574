/*
 * Writes the line of a named special mode, or else the current and total floor. The text is
 * renewed on room events and on progress in the hidden mine, while Update decides in each frame
 * whether it can be seen.
 */
using Engine;

/// <summary>How far the run has come; in a special mode, what that says. The camp has no floors.</summary>
public sealed class FloorDisplayUI : Component
{
    public required Text floorText;

    /// <summary>The special mode that is played, if it has a name and levels to show.</summary>
    static SpecialMode? NamedMode => GameManager.Instance.Mode is { Title: not null } mode ? mode : null;

    static bool IsStageDataReady =>
        SaveLoadDataManager.Instance.CurrentStage is not StageType.None
        && StageManager.Instance.ActiveStageData?.roomSequence is { Count: > 0 };

    /// <summary>
    /// Without a current room the third check passes, since null is neither of the two types.
    /// </summary>
    static bool IsSeen =>
        !StageManager.Instance.IsInCampMode
        && SaveLoadDataManager.Instance.CurrentStage != StageType.Camp
        && GameManager.Instance.CurrentRoom?.Type is not (RoomType.Lobby or RoomType.KarmaShop)
        && (NamedMode is not null || IsStageDataReady);

    protected override void Enabled()
    {
        EventManager events = EventManager.Instance;
        events.OnRoomEnter += RoomChanged;
        events.OnRoomStart += RoomChanged;
        HiddenMineLocalState.OnFloorProgressChanged += UpdateFloorText;
        UpdateFloorText();
    }

    protected override void Disabled()
    {
        EventManager events = EventManager.Instance;
        events.OnRoomEnter -= RoomChanged;
        events.OnRoomStart -= RoomChanged;
        HiddenMineLocalState.OnFloorProgressChanged -= UpdateFloorText;
    }

    /// <summary>
    /// Only the group's alpha changes. The object stays on, so it keeps its events and can appear
    /// again.
    /// </summary>
    protected override void Update() => Object.Need<Group>().ShowAt(IsSeen ? 1 : 0);

    void RoomChanged(Room room) => UpdateFloorText();

    void UpdateFloorText()
    {
        StageManager stage = StageManager.Instance;
        // If neither case applies the old text stays, but then IsSeen is false too and hides it.
        if (NamedMode is { } mode)
            floorText.WriteBy(() => mode.HudLine);
        else if (IsStageDataReady)
            floorText.Value = $"{stage.GetDisplayedCurrentFloor()} / {stage.GetDisplayedTotalFloors()}";
    }
}
