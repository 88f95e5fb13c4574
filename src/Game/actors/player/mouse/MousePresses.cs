using System.Numerics;
using Engine;

/// <summary>
/// Steers the hero by the mouse. A click sends him to a foe, which he strikes once, to a thing, which he uses, or to a
/// cell. A press that is held charges that way, as a key does, and turns with the mouse; on the hero himself it charges
/// the way he looks. What was clicked on, <see cref="ClickReader"/> finds out.
/// </summary>
public sealed class MousePresses : Component
{
    readonly ClickReader _reader = new();

    /// <summary>Null for none.</summary>
    MousePress? _press;

    static ScreenPresses Presses => Game.Own<ScreenPresses>();

    /// <summary>
    /// Not where swipes steer, which begin with the same press, and not in the camp, which has clicks of its own.
    /// </summary>
    static bool MaySteer =>
        !SwipeInputSettings.Enabled
        && GameManager.Instance.CurrentState != GameManager.GameState.Camp
        && InputLocks.IsFloorFree;

    protected override void Enabled()
    {
        // Made before this listens, since it has to hear of a press before that is read.
        Game.Own<RestingHands>();
        Input input = Game.Of<Input>();
        input.PointerDown += Begin;
        input.PointerUp += LetGo;
        input.PointerLost += Lose;
        EventManager.Instance.OnRoomExit += LeaveRoom;
        Game.Of<PlayerInputAction>().Pressed += ForgetClick;
    }

    protected override void Disabled()
    {
        Input input = Game.Of<Input>();
        input.PointerDown -= Begin;
        input.PointerUp -= LetGo;
        input.PointerLost -= Lose;
        EventManager.Instance.OnRoomExit -= LeaveRoom;
        Game.Of<PlayerInputAction>().Pressed -= ForgetClick;
        Abort();
        _reader.ForgetViews();
    }

    protected override void LateUpdate()
    {
        if (Game.Drawing.Camera is { } camera)
            _reader.RememberView(camera);
        if (
            _press is { } press
            && RoomView.Now is { } view
            && view.Hero.thisController.HeldPresses.IsChargingBy(press)
            && press.Turn(view) is { } way
        )
            Presses.Turn(press, way);
    }

    void Begin(int pointer, Vector2 place)
    {
        if (
            pointer != InputEvent.Mouse
            || !MaySteer
            || !ScreenPresses.MayBegin
            || !RoomView.IsBareAt(place)
            || RoomView.Now is not { } view
        )
            return;
        bool wereWordsThere = WorldSpaceCanvasRoot.InstanceOrNone?.TryHideSpeechBubbleAt(place) == true;
        if (_reader.Take(place, view) is not { } click)
            return;
        // Behind the words the hero walks and strikes, but he uses nothing that the player couldn't see.
        if (wereWordsThere && SeenThings.LookOf(click.Goal) is not null)
            return;
        _press = new(click, place, view);
        Presses.Begin(_press);
    }

    void LetGo(int pointer, Vector2 place)
    {
        if (pointer != InputEvent.Mouse || _press is not { } press)
            return;
        // Another press of the screen may have replaced it.
        if (!MaySteer || press != Presses.Now)
        {
            Abort();
            return;
        }
        if (RoomView.Now is { } view && press.IsNewClick(_reader.ClickAt(place, view), view))
            BeginAnew(place);
        End();
    }

    /// <summary>
    /// Slow hands charge for a moment before each click, and have gone on to something else by now. That may be a
    /// button, and then no press is left.
    /// </summary>
    void BeginAnew(Vector2 place)
    {
        Abort();
        ForgetClick();
        Begin(InputEvent.Mouse, place);
    }

    void End()
    {
        if (_press is not { } press)
            return;
        _press = null;
        Presses.End(press);
    }

    /// <summary>The view goes with a hero who walks by keys, so a mouse that rests comes to point elsewhere.</summary>
    void ForgetClick() => _reader.ForgetClick();

    /// <summary>The clicked cell lies in the room that the hero has left.</summary>
    void LeaveRoom(Room room)
    {
        Abort();
        ForgetClick();
    }

    void Lose(int pointer)
    {
        if (pointer == InputEvent.Mouse)
            Abort();
    }

    void Abort()
    {
        if (_press is not { } press)
            return;
        _press = null;
        Presses.Abort(press);
    }
}
