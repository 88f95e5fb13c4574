using System.Numerics;

namespace Engine;

/// <summary>The mouse or one finger, from its press to its release.</summary>
public sealed class Pointer(Screens screens, int number)
{
    /// <summary>Canvas units that a press may wander before it is a drag.</summary>
    const float DragDistance = 24;

    SceneObject? _under;
    Touchable? _pressed,
        _dragged;
    double _pressedTime;
    bool _isDragging,
        _holdTold;

    // Whether it still lies on the element that it has pressed.
    bool _isOver;

    public int Number => number;

    /// <summary>
    /// When its newest event happened, in wall-clock seconds: some time before the step that tells of it.
    /// </summary>
    public double Time { get; private set; }
    public Vector2 Position { get; private set; }
    public Vector2 PressedAt { get; private set; }

    /// <summary>
    /// How far it has moved since its last event. When a drag begins, the distance that was needed to recognise it
    /// isn't counted.
    /// </summary>
    public Vector2 Moved { get; private set; }

    public bool IsDown { get; private set; }

    /// <summary>The system took it away, or what it held was switched off: nothing was clicked or dropped.</summary>
    public bool WasLost { get; private set; }

    /// <summary>Whether it presses or drags this object, or anything below it.</summary>
    internal bool Holds(SceneObject thing) =>
        IsDown && (_pressed?.Object.IsIn(thing) == true || _dragged?.Object.IsIn(thing) == true);

    internal bool Drags(Touchable element) => IsDown && _dragged == element;

    internal void Down(Vector2 point, SceneObject? under, double time)
    {
        // The release of the press before may have gone to another window.
        Lose();
        Time = screens.EventTime;
        Position = point;
        PressedAt = point;
        Moved = Vector2.Zero;
        _pressedTime = time;
        _under = under;
        IsDown = true;
        _isDragging = false;
        WasLost = false;
        _holdTold = false;
        _isOver = true;
        _pressed = Touchable.Pressed(under);
        screens.Select(_pressed);
        _pressed?.MakePointerDown(this);
    }

    internal void Move(Vector2 point)
    {
        if (!IsDown)
            return;
        Time = screens.EventTime;
        Vector2 before = Position;
        Position = point;
        Moved = point - before;
        if (_pressed is { } pressed)
        {
            bool wasOver = _isOver;
            pressed.IsHeldDown = _isOver = IsOver(pressed);
            if (wasOver && !_isOver)
                pressed.MakePointerLeft(this);
        }
        if (!_isDragging)
        {
            Vector2 way = point - PressedAt;
            if (way.Length() < DragDistance || Touchable.Dragged(_under, way) is not { } taker)
                return;
            if (Vector2.Distance(before, PressedAt) < DragDistance)
                Moved = way * (1 - DragDistance / way.Length());
            Drag(taker);
        }
        _dragged?.MakeDrag(this);
    }

    internal void Up(Vector2 point)
    {
        if (!IsDown)
            return;
        Move(point);
        IsDown = false;
        Drop();
        Touchable? clicked =
            !_holdTold && !_isDragging && Touchable.Pressed(screens.Under(point)) == _pressed ? _pressed : null;
        Release();
        clicked?.MakeClick(this);
    }

    internal void Lose()
    {
        if (!IsDown)
            return;
        (IsDown, WasLost) = (false, true);
        Drop();
        Release();
    }

    /// <summary>The element is being switched off.</summary>
    internal void LetGo(Touchable element)
    {
        if (_dragged != element && _pressed != element)
            return;
        WasLost = true;
        if (_dragged == element)
            Drop();
        if (_pressed == element)
            Release();
    }

    /// <summary>Long presses.</summary>
    internal void Step(Clock clock)
    {
        if (!IsDown || _isDragging)
            return;
        if (
            Vector2.Distance(Position, PressedAt) < DragDistance
            && Touchable.PickedUp(_under) is { } taker
            && clock.IsRealOver(_pressedTime + taker.PickUpSeconds)
        )
            Drag(taker);
        else if (
            !_holdTold
            && _pressed is { CanBePressed: true, HoldSeconds: > 0 } pressed
            && clock.IsRealOver(_pressedTime + pressed.HoldSeconds)
            && IsOver(pressed)
        )
        {
            _holdTold = true;
            pressed.MakeHold(this);
        }
    }

    bool IsOver(Touchable element) => element.Object.Need<Box>().Contains(Position);

    void Drag(Touchable taker)
    {
        (_isDragging, _dragged, WasLost) = (true, taker, false);
        if (_pressed != taker)
            Release();
        taker.MakeDragBegan(this);
    }

    void Drop()
    {
        Touchable? dragged = _dragged;
        _dragged = null;
        dragged?.MakeDragEnded(this);
    }

    void Release()
    {
        Touchable? pressed = _pressed;
        _pressed = null;
        pressed?.MakePointerUp(this);
    }
}
