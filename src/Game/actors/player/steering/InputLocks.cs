using Engine;

/// <summary>
/// Knows when the hero doesn't listen to the player: between two rooms, while other parts of the game hold him, in
/// death, and behind popups. What was decided in one room doesn't happen in the next.
/// </summary>
sealed class InputLocks(PlayerController steering)
{
    /// <summary>The other parts of the game that have locked him. The start of a room sets him free.</summary>
    readonly HashSet<object> _lockedBy = [];

    bool _isBetweenRooms;

    /// <summary>Unlike the other locks, this one isn't lifted when a room starts.</summary>
    public bool IsDead { get; set; }

    public bool AreShut =>
        _isBetweenRooms
        || _lockedBy.Count > 0
        || IsDead
        || steering.Clock.Scale == 0
        || GameManager.Instance.InGamePlayPauseCheck()
        // Time may go on behind such a popup, but the keys move between its buttons.
        || UIManager.Instance.CurrentOpenPopup is { Behavior: PopupBehavior.Modal }
        || KeyCursor.Instance.HoldsHero;

    /// <summary>
    /// Whether a finger or the mouse can press on the floor now. Any popup lies over it, also one behind which the keys
    /// still steer. A hero who is locked changes nothing: whoever holds him may wait for such presses
    /// (<see cref="SteeredWays"/>).
    /// </summary>
    public static bool IsFloorFree =>
        GameManager.Instance is { ActivePlayer.IsDie: false } game
        && !game.InGamePlayPauseCheck()
        && UIManager.Instance is { CurrentOpenPopup: null, IsTransitioning: false };

    public void Listen()
    {
        EventManager events = EventManager.Instance;
        events.OnRoomStart += RoomStarted;
        events.OnRoomExit += RoomLeft;
        _isBetweenRooms = false;
    }

    public void StopListening()
    {
        EventManager events = EventManager.Instance;
        events.OnRoomStart -= RoomStarted;
        events.OnRoomExit -= RoomLeft;
    }

    public void Open()
    {
        _isBetweenRooms = false;
        _lockedBy.Clear();
    }

    public void Lock(object owner) => _lockedBy.Add(owner);

    public void Unlock(object owner) => _lockedBy.Remove(owner);

    void RoomStarted(Room room)
    {
        Open();
        steering.FlushInputsAndActions();
    }

    void RoomLeft(Room room)
    {
        _isBetweenRooms = true;
        steering.FlushInputsAndActions();
        // A key that is still held from here would wake the foes of the next room.
        steering.HeldPresses.Leave();
    }
}
