using System.Numerics;
using Engine;

/// <summary>
/// Steers by swipes anywhere in the room, as if the pad were pressed. A flick is a tap, however long it is. If the
/// finger comes to rest on the screen, the press is held and charges. Popups, pauses and the like end a swipe. So does
/// a second finger, and then the next swipe can begin only when all fingers are up.
/// </summary>
public sealed class SwipeInputDetector : Component
{
    const float PartOfScreen = 0.06f,
        LeastPixels = 48,
        MostPixels = 120;

    /// <summary>How far a resting finger may move, in canvas units.</summary>
    const float Trembles = 12;

    public required VirtualController virtualController;

    SwipeState _state;
    int _finger;
    Vector2 _start,
        _restsAt;
    float _threshold;
    Direction _way;
    Ref<PlayerController> _steered;

    bool IsUnderWay => _state is SwipeState.Pending or SwipeState.Locked;

    protected override void Enabled()
    {
        Input input = Game.Of<Input>();
        input.PointerDown += Press;
        input.PointerMoved += Move;
        input.PointerUp += LetGo;
        input.PointerLost += Lose;
        Game.Application.FocusLost += Forget;
        Game.Application.Paused += Forget;
        EventManager events = EventManager.Instance;
        events.OnRoomStart += ForgetRoom;
        events.OnRoomExit += ForgetRoom;
    }

    protected override void Disabled()
    {
        Forget();
        Input input = Game.Of<Input>();
        input.PointerDown -= Press;
        input.PointerMoved -= Move;
        input.PointerUp -= LetGo;
        input.PointerLost -= Lose;
        Game.Application.FocusLost -= Forget;
        Game.Application.Paused -= Forget;
        EventManager events = EventManager.Instance;
        events.OnRoomStart -= ForgetRoom;
        events.OnRoomExit -= ForgetRoom;
    }

    protected override void Update()
    {
        bool hasHeroChanged =
            _state == SwipeState.Locked && GameManager.Instance.ActivePlayer?.thisController != _steered.Now;
        if (hasHeroChanged || IsUnderWay && !CanSwipe())
            Suppress();
    }

    void Press(int finger, Vector2 place)
    {
        if (IsUnderWay)
            Suppress();
        if (
            _state != SwipeState.Idle
            || Game.Of<Input>().PointersDown != 1
            || !CanSwipe()
            || Game.Screens.Covers(place)
            || !Game.Screens.Window.Shrink(Game.Screens.SafeArea).Contains(place)
        )
            return;
        CanvasFit fit = Game.Of<ISurface>().Fit;
        Vector2 window = fit.Window.Size * fit.PixelsPerUnit;
        _state = SwipeState.Pending;
        _finger = finger;
        _start = place;
        _threshold =
            Math.Clamp(PartOfScreen * Math.Min(window.X, window.Y), LeastPixels, MostPixels) / fit.PixelsPerUnit;
    }

    void Move(int finger, Vector2 place)
    {
        if (_state == SwipeState.Locked && finger == _finger && Vector2.Distance(place, _restsAt) > Trembles)
        {
            _restsAt = place;
            virtualController.GoOn();
        }
        if (
            _state != SwipeState.Pending
            || finger != _finger
            || !SwipeDirectionResolver.TryResolve(place - _start, _threshold, out _way)
        )
            return;
        _state = SwipeState.Locked;
        _restsAt = place;
        _steered = GameManager.Instance.ActivePlayer?.thisController;
        virtualController.BeginDirectionalInput(_way);
    }

    void LetGo(int finger, Vector2 place)
    {
        if (_state == SwipeState.SuppressedUntilNoPointers)
        {
            if (Game.Of<Input>().PointersDown == 0)
                _state = SwipeState.Idle;
            return;
        }
        // A quick finger may have moved since it was last heard of.
        Move(finger, place);
        if (_state == SwipeState.Idle || finger != _finger)
            return;
        bool isHeld = _state == SwipeState.Locked;
        _state = SwipeState.Idle;
        if (isHeld)
            virtualController.ReleaseDirectionalInput(_way);
    }

    /// <summary>The system took the finger away. <see cref="LetGo"/> still follows.</summary>
    void Lose(int finger)
    {
        if (IsUnderWay)
            Suppress();
    }

    void Suppress()
    {
        Forget();
        _state = SwipeState.SuppressedUntilNoPointers;
    }

    void ForgetRoom(Room room) => Forget();

    void Forget()
    {
        bool isHeld = _state == SwipeState.Locked;
        _state = SwipeState.Idle;
        if (isHeld)
            virtualController.AbortDirectionalInput();
    }

    static bool CanSwipe() => SwipeInputSettings.Enabled && InputLocks.IsFloorFree;

    enum SwipeState
    {
        Idle = 0,
        Pending = 1,
        Locked = 2,

        /// <summary>Swipes don't count until every finger is up.</summary>
        SuppressedUntilNoPointers = 3,
    }
}
