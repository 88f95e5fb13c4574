/*
 * Remembers from press to release whether the pointer has strayed, and hands only steady clicks to
 * the popup, whose TapBeside decides what happens.
 */
using System.Numerics;
using Engine;

/// <summary>Closes a popup by a tap beside it, but not by a drag that begins there.</summary>
public sealed class DimClickCloser : Touchable
{
    const float DragCloseSuppressDistance = 10;

    public required PopupUI popup;

    Pointer? _held;
    bool _wandered;

    protected override void PointerDown(Pointer pointer)
    {
        _held = pointer;
        _wandered = false;
    }

    protected override void PointerUp(Pointer pointer)
    {
        // Measured once more, since the pointer may have moved after the last Update.
        Watch(pointer);
        _held = null;
    }

    protected override void Update()
    {
        if (_held is { } pointer)
            Watch(pointer);
    }

    protected override void Click(Pointer pointer)
    {
        if (!_wandered)
            popup.TapBeside(pointer.Position);
    }

    /// <summary>
    /// Stays true until the next press: 12 away and back still counts as a drag, as does exactly
    /// 10.
    /// </summary>
    void Watch(Pointer pointer) =>
        _wandered |= Vector2.Distance(pointer.Position, pointer.PressedAt) >= DragCloseSuppressDistance;
}
