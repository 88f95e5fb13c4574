using System.Numerics;

namespace Engine;

/// <summary>
/// Shows which part of a list is seen, and scrolls the list when it is dragged. Its thumb is hidden while there is
/// nothing to scroll.
/// </summary>
public sealed class ScrollBar : Touchable
{
    /// <summary>As long as the part of the list that is seen.</summary>
    public required Box thumb;
    public required ScrollView list;

    public override bool TakesDrag(Vector2 way) => true;

    protected override void PointerDown(Pointer pointer) => Follow(pointer);

    protected override void Drag(Pointer pointer) => Follow(pointer);

    protected override void LateUpdate()
    {
        float hidden = list.Range.Y,
            all = list.content.Size.Y,
            length = Box.Size.Y;
        thumb.Object.IsOn = hidden > 0;
        if (hidden <= 0)
            return;
        thumb.size.Y = Math.Max(thumb.least.Y, length * (all - hidden) / all);
        thumb.Shift = new(0, -Math.Clamp(list.Part, 0, 1) * (length - thumb.size.Y));
    }

    void Follow(Pointer pointer)
    {
        // Its screen may have been locked since the drag began.
        if (!CanBePressed || !thumb.Object.IsOn)
            return;
        Area area = Box.AreaOnCanvas;
        float half = thumb.AreaOnCanvas.Size.Y / 2;
        list.Part = (area.Most.Y - half - pointer.Position.Y) / (area.Size.Y - 2 * half);
    }
}
