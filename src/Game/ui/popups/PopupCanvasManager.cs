using Engine;

/// <summary>
/// The canvas that all popups of a scene lie on, with what is told in front of them. <see cref="Popups"/> opens them.
/// </summary>
public partial class PopupCanvasManager : Singleton<PopupCanvasManager>
{
    /// <summary>The general group of popups, inside of the safe area.</summary>
    public required Box safeAreaGroup;

    readonly Dictionary<Type, PopupUI> _popups = [];

    public SceneObject GetSafeAreaGroupTransform() => safeAreaGroup.Object;

    /// <summary>For pictures of the game without its popups.</summary>
    public void SetCaptureHidden(bool hidden)
    {
        Group group = Object.Get<Group>() ?? Object.Add(new Group());
        (group.alpha, group.isLocked, group.letsThrough) = (hidden ? 0 : 1, hidden, hidden);
    }

    /// <summary>Null when it was not asked for yet.</summary>
    internal T? FindPopup<T>() where T : PopupUI => _popups.GetValueOrDefault(typeof(T)) is T { IsAlive: true } popup ? popup : null;

    internal T GetPopup<T>() where T : PopupUI
    {
        if (FindPopup<T>() is { } known) return known;
        Template template = Popups.TemplateOf(typeof(T));
        SceneObject made = template.Make().Object;
        T popup = made.Get<T>() ?? throw new InvalidOperationException($"{template} has no {typeof(T).Name}.");
        made.IsOn = false;
        made.SetParent(safeAreaGroup.Object);
        _popups[typeof(T)] = popup;
        return popup;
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
