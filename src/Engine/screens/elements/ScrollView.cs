using System.Numerics;

namespace Engine;

/// <summary>Shows a part of a larger box. It glides on after a swing and springs back from its ends.</summary>
public sealed class ScrollView : Touchable
{
    const float Friction = 4, Spring = 14, Give = 0.4f, UnitsPerNotch = 120;

    /// <summary>The box that moves; it may be larger than this one.</summary>
    public required Box content;
    public bool horizontal, vertical = true;

    Vector2 _speed;
    bool _dragging;

    public override bool TakesPresses => false;
    public override bool TakesDrags => true;

    /// <summary>From 0 at the top or left to 1 at the other end.</summary>
    public Vector2 Part
    {
        get
        {
            Vector2 range = Range, shift = content.Shift;
            return new(range.X <= 0 ? 0 : -shift.X / range.X, range.Y <= 0 ? 0 : shift.Y / range.Y);
        }
        set => (content.Shift, _speed) = (new(-value.X * Range.X, value.Y * Range.Y), Vector2.Zero);
    }

    /// <summary>Moves just far enough that the element is seen whole.</summary>
    public void Show(Box element)
    {
        element.LayoutNow();
        Area view = Object.Get<Box>()?.AreaOnCanvas ?? default, area = element.AreaOnCanvas;
        Vector2 below = Vector2.Max(Vector2.Zero, view.Least - area.Least), above = Vector2.Max(Vector2.Zero, area.Most - view.Most);
        content.Shift = Clamp(content.Shift + new Vector2(horizontal ? below.X - above.X : 0, vertical ? below.Y - above.Y : 0));
        _speed = Vector2.Zero;
    }

    /// <summary>Most mice have one wheel only, so it also moves what lies on its side.</summary>
    public void Wheel(Vector2 notches)
    {
        Vector2 way = new(horizontal ? vertical ? -notches.X : notches.Y - notches.X : 0, vertical ? -notches.Y : 0);
        (content.Shift, _speed) = (Clamp(content.Shift + way * UnitsPerNotch), Vector2.Zero);
    }

    Vector2 Range => Vector2.Max(Vector2.Zero, content.Size - (Object.Get<Box>()?.Size ?? Vector2.Zero));

    protected override void DragBegan(Pointer pointer) => _dragging = true;

    protected override void Drag(Pointer pointer)
    {
        Vector2 way = new(horizontal ? pointer.Moved.X : 0, vertical ? pointer.Moved.Y : 0);
        if (Clamp(content.Shift) != content.Shift) way *= Give;
        content.Shift += way;
        _speed = Vector2.Lerp(_speed, way / Clock.StepSeconds, 0.2f);
    }

    protected override void DragEnded(Pointer pointer) => _dragging = false;

    protected override void Update()
    {
        if (_dragging) { _speed *= 0.98f; return; }
        content.Shift += _speed * Clock.StepSeconds;
        _speed *= 1 - Friction * Clock.StepSeconds;
        if (_speed.LengthSquared() < 4) _speed = Vector2.Zero;
        Vector2 inside = Clamp(content.Shift);
        if (inside == content.Shift) return;
        _speed = Vector2.Zero;
        content.Shift = Vector2.DistanceSquared(inside, content.Shift) < 0.25f ? inside : Vector2.Lerp(content.Shift, inside, Spring * Clock.StepSeconds);
    }

    protected override void Disabled() => (_dragging, _speed) = (false, Vector2.Zero);

    Vector2 Clamp(Vector2 shift) => new(Math.Clamp(shift.X, -Range.X, 0), Math.Clamp(shift.Y, 0, Range.Y));
}
