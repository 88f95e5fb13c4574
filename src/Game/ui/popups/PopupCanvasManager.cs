using Engine;

/// <summary>
/// The hub of all popups: holds them, hands them out and opens them from anywhere. Each subject that has popups adds them in a
/// file of its own. A screen that isn't there opens nothing.
/// </summary>
public partial class PopupCanvasManager : Singleton<PopupCanvasManager>
{
    /// <summary>The general group of popups, inside of the safe area.</summary>
    public Box? safeAreaGroup;

    public SceneObject? GetSafeAreaGroupTransform() => safeAreaGroup?.Object;

    /// <summary>For pictures of the game without its popups.</summary>
    public void SetCaptureHidden(bool hidden)
    {
        Group group = Object.Get<Group>() ?? Object.Add(new Group());
        (group.alpha, group.isLocked, group.letsThrough) = (hidden ? 0 : 1, hidden, hidden);
    }

    protected override void Enabled()
    {
        if (EventManager.Instance is { } events) events.OnRoomExit += RoomLeft;
    }

    protected override void Disabled()
    {
        SetEventModeDescription(null);
        HideDungeonEntryInfo();
        if (EventManager.TryGetInstance(out EventManager? events)) events.OnRoomExit -= RoomLeft;
    }

    void RoomLeft(Room room) => HideDungeonEntryInfo();
}
