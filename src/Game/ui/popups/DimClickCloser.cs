using System.Numerics;
using Engine;

/// <summary>Closes a popup by a tap beside it, but not by a drag that begins there.</summary>
public sealed class DimClickCloser : Touchable
{
    const float DragCloseSuppressDistance = 10;

    public required PopupUI popup;

    Pointer? _pointer;
    bool _wandered;

    protected override void PointerDown(Pointer pointer)
    {
        _pointer = pointer;
        _wandered = false;
    }

    protected override void PointerUp(Pointer pointer) => Watch();

    protected override void Update()
    {
        if (IsHeldDown)
            Watch();
    }

    protected override void Click(Pointer pointer)
    {
        if (!_wandered)
            popup.TapBeside(pointer.Position);
    }

    void Watch()
    {
        if (
            _pointer is { } pointer
            && Vector2.Distance(pointer.Position, pointer.PressedAt) >= DragCloseSuppressDistance
        )
            _wandered = true;
    }
}
