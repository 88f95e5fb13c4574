using System.Numerics;

namespace Engine;

/// <summary>A number between two others, set by dragging.</summary>
public sealed class Slider : Touchable
{
    public float least,
        most = 1;
    public bool wholeNumbers;
    public float value;

    /// <summary>
    /// The part that is filled for any value above the least. It tells the last bit of a life from its end.
    /// </summary>
    public float leastPart;

    /// <summary>Shown as far as the value.</summary>
    public Image? fill;

    /// <summary>As wide as the value, so that a picture in it keeps both of its ends.</summary>
    public Box? shape;

    /// <summary>Moves along the box.</summary>
    public Box? handle;

    public event Action<float>? Changed;

    public override bool TakesDrag(Vector2 way) => Math.Abs(way.X) > Math.Abs(way.Y);

    public void Set(float next, bool tell = true)
    {
        next = Math.Clamp(wholeNumbers ? MathF.Round(next) : next, least, most);
        if (next == value)
            return;
        value = next;
        if (tell)
            Changed.Tell(value, "screen", this);
    }

    /// <summary>
    /// Only a whole tap sets the value, and not the press that begins it: that may become a swipe through the list
    /// around the slider.
    /// </summary>
    protected override void Click(Pointer pointer) => Follow(pointer);

    protected override void Drag(Pointer pointer) => Follow(pointer);

    protected override void LateUpdate()
    {
        float part = most > least ? (value - least) / (most - least) : 0;
        if (part > 0)
            part = Math.Max(part, leastPart);
        if (fill is not null)
            fill.filled = part;
        if (shape is not null)
            shape.size.X = part * Box.Size.X;
        if (handle is not null)
            handle.Shift = new((part - 0.5f) * Box.Size.X, 0);
    }

    void Follow(Pointer pointer)
    {
        // Its screen may have been locked since the drag began.
        if (!CanBePressed || !Matrix3x2.Invert(Object.ToWorld, out Matrix3x2 back))
            return;
        float part = (Vector2.Transform(pointer.Position, back).X - Box.Area.Least.X) / Box.Size.X;
        Set(least + part * (most - least));
    }
}
