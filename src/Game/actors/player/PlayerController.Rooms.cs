/// <summary>
/// Between two rooms presses don't count, and what was decided in one room doesn't happen in the next.
/// </summary>
public partial class PlayerController
{
    RoomController? _subscribedRoom;

    void ListenToRooms()
    {
        EventManager events = EventManager.Instance;
        events.OnRoomStart += RoomStarted;
        events.OnRoomExit += RoomLeft;
        ListenToClear();
    }

    void StopListeningToRooms()
    {
        EventManager events = EventManager.Instance;
        events.OnRoomStart -= RoomStarted;
        events.OnRoomExit -= RoomLeft;
        StopListeningToClear();
    }

    void RoomStarted(Room room)
    {
        (_canReceiveInput, _externalInputLocked) = (true, false);
        FlushInputsAndActions();
        // A lesson that has begun with the room has set its restrictions already.
        if (TutorialManager.Instance.CurrentStep == TutorialStepType.None)
            SetInputRestriction(null, null);
        ListenToClear();
    }

    void RoomLeft(Room room)
    {
        StopListeningToClear();
        _canReceiveInput = false;
        FlushInputsAndActions();
    }

    void ListenToClear()
    {
        StopListeningToClear();
        _subscribedRoom = GameManager.Instance.CurrentRoom;
        if (_subscribedRoom is not null)
            _subscribedRoom.onRoomCleared += RoomCleared;
    }

    void StopListeningToClear()
    {
        if (_subscribedRoom is not null)
            _subscribedRoom.onRoomCleared -= RoomCleared;
        _subscribedRoom = null;
    }

    /// <summary>In these rooms play doesn't go on once they are clear, so the hero stops.</summary>
    void RoomCleared()
    {
        if (
            _subscribedRoom is
            {
                Type: RoomType.GoldenGhoul
                    or RoomType.Stardust
                    or RoomType.HiddenMine
                    or RoomType.Boss
                    or RoomType.BossExtra
            }
        )
            FlushInputsAndActions();
    }
}
