using System.Numerics;
using Engine;

/// <summary>
/// Steers by swipes anywhere in the room, as if the pad were pressed. A flick is a tap, however long it is. If the
/// finger comes to rest on the screen, the press is held and charges. Popups, pauses and the like end a swipe, and so
/// does a second finger. The next one begins only where no other finger lies on the screen.
/// </summary>
public sealed class SwipeInputDetector : Component
{
    const float PartOfScreen = 0.06f,
        LeastPixels = 48,
        MostPixels = 120;

    /// <summary>How far a resting finger may move, in canvas units.</summary>
    const float Trembles = 12;

    /// <summary>The one that swipes; null for none.</summary>
    int? _finger;
    Vector2 _start,
        _restsAt;
    float _threshold;

    /// <summary>Null until the finger has moved far enough.</summary>
    Press? _press;

    static ScreenPresses Presses => Game.Own<ScreenPresses>();

    static bool CanSwipe => SwipeInputSettings.Enabled && InputLocks.IsFloorFree;

    protected override void Enabled()
    {
        Input input = Game.Of<Input>();
        input.PointerDown += Begin;
        input.PointerMoved += Move;
        input.PointerUp += LetGo;
        input.PointerLost += Lose;
        EventManager events = EventManager.Instance;
        events.OnRoomStart += ForgetRoom;
        events.OnRoomExit += ForgetRoom;
    }

    protected override void Disabled()
    {
        Forget();
        Input input = Game.Of<Input>();
        input.PointerDown -= Begin;
        input.PointerMoved -= Move;
        input.PointerUp -= LetGo;
        input.PointerLost -= Lose;
        EventManager events = EventManager.Instance;
        events.OnRoomStart -= ForgetRoom;
        events.OnRoomExit -= ForgetRoom;
    }

    protected override void Update()
    {
        if (_press is not null && Presses.HasHeroChanged || _finger is not null && !CanSwipe)
            Forget();
    }

    void Begin(int finger, Vector2 place)
    {
        Forget();
        if (
            Game.Of<Input>().PointersDown != 1
            || !CanSwipe
            || Game.Screens.Covers(place)
            || !Game.Screens.Window.Shrink(Game.Screens.SafeArea).Contains(place)
        )
            return;
        CanvasFit fit = Game.Of<ISurface>().Fit;
        Vector2 window = fit.Window.Size * fit.PixelsPerUnit;
        _finger = finger;
        _start = place;
        _threshold =
            Math.Clamp(PartOfScreen * Math.Min(window.X, window.Y), LeastPixels, MostPixels) / fit.PixelsPerUnit;
    }

    void Move(int finger, Vector2 place)
    {
        if (finger != _finger)
            return;
        if (_press is { } held)
        {
            if (Vector2.Distance(place, _restsAt) <= Trembles)
                return;
            _restsAt = place;
            Presses.Move(held);
        }
        else if (SwipeDirectionResolver.TryResolve(place - _start, _threshold, out Direction way))
        {
            _restsAt = place;
            _press = new(way);
            Presses.Begin(_press);
        }
    }

    void LetGo(int finger, Vector2 place)
    {
        // A quick finger may have moved since it was last heard of.
        Move(finger, place);
        if (finger == _finger && End() is { } press)
            Presses.End(press);
    }

    /// <summary>The system took the finger away. <see cref="LetGo"/> still follows.</summary>
    void Lose(int finger) => Forget();

    void ForgetRoom(Room room) => Forget();

    void Forget()
    {
        if (End() is { } press)
            Presses.Abort(press);
    }

    /// <summary>Returns the press to which the swipe had led; null for none.</summary>
    Press? End()
    {
        Press? press = _press;
        (_finger, _press) = (null, null);
        return press;
    }
}
