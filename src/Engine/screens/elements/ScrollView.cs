using System.Numerics;

namespace Engine;

/// <summary>Shows a part of a larger box. It glides on after a swing and springs back from its ends.</summary>
public sealed class ScrollView : Touchable
{
    // How quickly a swing slows down, how quickly the list springs back from beyond its ends, and the share of a drag
    // by which it follows there.
    const float Friction = 4,
        Spring = 14,
        Give = 0.4f;

    const float UnitsPerNotch = 120;

    // Carried this near to an edge, a thing makes the list scroll, at most at this speed.
    const float Edge = 140,
        EdgeSpeed = 1400;

    // Slower or nearer than this, the list stands still or has arrived.
    const float LeastSpeed = 2,
        LeastWay = 0.5f;

    /// <summary>
    /// A swing is as fast as its last tenth of a second, however many events a device reports in that time. One that
    /// was shorter than the least counts as if it had lasted that long, or a twitch would fling the list to its end.
    /// </summary>
    const int SwingSteps = 12,
        LeastSwingSteps = 3;

    /// <summary>The box that moves; it may be larger than this one.</summary>
    public required Box content;

    /// <summary>Scrolls from side to side, and not up and down.</summary>
    public bool horizontal;

    /// <summary>A swipe never presses anything in it, also where there is nothing to scroll.</summary>
    public bool takesAllDrags;

    // How far it was dragged in each of the last steps.
    readonly Vector2[] _lately = new Vector2[SwingSteps];

    // The finger that drags it.
    Pointer? _leader;
    Tween? _glide;
    Vector2 _speed;
    long _draggedSince;

    public override bool TakesPresses => false;

    /// <summary>
    /// From 0 at the top or left to 1 at the other end. To be read only while there is something to scroll.
    /// </summary>
    public float Part
    {
        get => horizontal ? -content.Shift.X / Range.X : content.Shift.Y / Range.Y;
        set
        {
            // A list that was just filled gets its new size only by a layout.
            content.LayoutNow();
            MoveTo(new Vector2(-value, value) * Range * Axis);
        }
    }

    /// <summary>How much of the content can't be seen at once.</summary>
    public Vector2 Range => Vector2.Max(Vector2.Zero, content.Size - Box.Size);

    Vector2 Axis => horizontal ? Vector2.UnitX : Vector2.UnitY;

    /// <summary>A list that has nothing more to show leaves the drag to the one around it.</summary>
    public override bool TakesDrag(Vector2 way) =>
        takesAllDrags || ((Math.Abs(way.X) > Math.Abs(way.Y)) == horizontal && Range * Axis != Vector2.Zero);

    /// <summary>Moves just far enough that the element is seen whole.</summary>
    public void Show(Box element)
    {
        element.LayoutNow();
        Area view = Box.AreaOnCanvas,
            area = element.AreaOnCanvas,
            // Some lists go on beyond the edges of the window.
            seen = view.Cut(Game.Screens.Window);
        if (Vector2.Dot(seen.Size - area.Size, Axis) >= 0)
            view = seen;
        Vector2 below = Vector2.Max(Vector2.Zero, view.Least - area.Least),
            above = Vector2.Max(Vector2.Zero, area.Most - view.Most);
        MoveTo(content.Shift + FromCanvas((below - above) * Axis));
    }

    /// <summary>Shifts the content, at most to its ends.</summary>
    public void MoveTo(Vector2 shift, float seconds = 0)
    {
        Stop();
        Vector2 from = content.Shift,
            to = Clamp(shift);
        if (seconds <= 0)
            content.Shift = to;
        else
            _glide = Game.Tweens.Run(this, seconds, part => content.Shift = Vector2.Lerp(from, to, part));
    }

    /// <summary>Scrolls on while something is carried along an edge of the list.</summary>
    public void Carry(Vector2 point)
    {
        Area view = Box.AreaOnCanvas;
        Vector2 beyond =
            Vector2.Max(Vector2.Zero, view.Least + new Vector2(Edge) - point)
            - Vector2.Max(Vector2.Zero, point - view.Most + new Vector2(Edge));
        Vector2 speed = Vector2.Clamp(beyond / Edge, -Vector2.One, Vector2.One) * EdgeSpeed * Clock.StepSeconds;
        content.Shift = Clamp(content.Shift + speed * Axis);
    }

    /// <summary>Most mice have only one wheel, so it scrolls horizontal lists as well.</summary>
    protected override bool Wheel(Vector2 notches)
    {
        Vector2 way = horizontal ? new(notches.Y - notches.X, 0) : new(0, -notches.Y);
        if (way * Range == Vector2.Zero)
            return false;
        MoveTo(content.Shift + way * UnitsPerNotch);
        return true;
    }

    protected override void Drag(Pointer pointer)
    {
        if (pointer.Moved == Vector2.Zero)
            return;
        if (_leader is null)
        {
            Stop();
            (_leader, _draggedSince) = (pointer, Clock.Step);
        }
        // A second finger would move it twice as far.
        if (pointer != _leader)
            return;
        Vector2 way = FromCanvas(pointer.Moved * Axis);
        if (Clamp(content.Shift) != content.Shift)
            way *= Give;
        content.Shift += way;
        _lately[Clock.Step % SwingSteps] += way;
    }

    protected override void DragEnded(Pointer pointer)
    {
        if (pointer != _leader)
            return;
        _leader = null;
        Vector2 lately = Vector2.Zero;
        foreach (Vector2 way in _lately)
            lately += way;
        Array.Clear(_lately);
        _speed = lately / (Math.Clamp(Clock.Step - _draggedSince, LeastSwingSteps, SwingSteps) * Clock.StepSeconds);
    }

    protected override void Update()
    {
        if (_leader is not null)
        {
            // The next step takes the place of the oldest one.
            _lately[(Clock.Step + 1) % SwingSteps] = Vector2.Zero;
            return;
        }
        // A finger that lies on the list stops it.
        if (_speed != Vector2.Zero && Game.Screens.IsHeld(Object))
            _speed = Vector2.Zero;
        content.Shift += _speed * Clock.StepSeconds;
        _speed *= 1 - Friction * Clock.StepSeconds;
        if (_speed.Length() < LeastSpeed)
            _speed = Vector2.Zero;
        Vector2 inside = Clamp(content.Shift);
        if (inside == content.Shift)
            return;
        _speed = Vector2.Zero;
        content.Shift =
            Vector2.Distance(inside, content.Shift) < LeastWay
                ? inside
                : Vector2.Lerp(content.Shift, inside, Spring * Clock.StepSeconds);
    }

    protected override void Disabled()
    {
        Stop();
        content.Shift = Clamp(content.Shift);
    }

    void Stop()
    {
        _glide?.Kill();
        _speed = Vector2.Zero;
    }

    /// <summary>A list may be shown larger than its file says.</summary>
    Vector2 FromCanvas(Vector2 way) => way / new Vector2(Object.ToWorld.M11, Object.ToWorld.M22);

    Vector2 Clamp(Vector2 shift) => new(Math.Clamp(shift.X, -Range.X, 0), Math.Clamp(shift.Y, 0, Range.Y));
}
