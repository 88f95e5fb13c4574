using Engine;

/// <summary>
/// Begins lessons when a room begins, or when something that a lesson explains has happened. A player who steers on
/// the screen has seen the picture that stands outside of lessons, so that goes. By keys he may only be on his way to
/// the button at which it points.
/// </summary>
sealed class LessonTriggers : IDisposable
{
    readonly TutorialManager _lessons;

    public LessonTriggers(TutorialManager lessons)
    {
        _lessons = lessons;
        // Created now, so that it has followed the player's input by the time it is asked how he steers.
        _ = Game.Own<LastHand>();
        lessons.OnTutorialSignal += Hear;
        VirtualController.OnVirtualMoveStart += Steered;
        EventManager.Instance.OnRoomStart += lessons.Rooms.Handle;
    }

    public void Dispose()
    {
        _lessons.OnTutorialSignal -= Hear;
        VirtualController.OnVirtualMoveStart -= Steered;
        EventManager.Instance.OnRoomStart -= _lessons.Rooms.Handle;
    }

    void Hear(string key)
    {
        if (Enum.TryParse(key, out LessonSignal signal))
            _lessons.TryBegin(new() { onSignal = signal });
    }

    void Steered(Direction way) => _lessons.Screen.HideStandaloneGuide();
}
