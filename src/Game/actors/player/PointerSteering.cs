/*
 * Turns a pointer press on the world into a virtual press toward that place, seen from this
 * object, and ends it when the same pointer is let go.
 */
using System.Numerics;
using Engine;

/// <summary>A press on the world steers toward it, by mouse or finger.</summary>
public sealed class PointerSteering : Component
{
    PlayerController? _controller;
    int? _pointer;
    /// <summary>
    /// Kept from the press, since the controller ends only the direction that was begun.
    /// </summary>
    Direction _way;

    protected override void Created() => _controller = Object.Get<PlayerController>();

    protected override void Enabled()
    {
        if (Game.Find<Input>() is not { } input) return;
        input.PointerDown += Press;
        input.PointerUp += LetGo;
    }

    protected override void Disabled()
    {
        _pointer = null;
        if (Game.Find<Input>() is not { } input) return;
        input.PointerDown -= Press;
        input.PointerUp -= LetGo;
    }

    void Press(int pointer, Vector2 place)
    {
        if (Game.Screens.Covers(place) || Game.Drawing.Camera is not { } camera) return;
        Vector2 way = camera.ToWorld(place) - Object.Position;
        // The longer axis wins, a tie is vertical: (3, -2) gives Right, (2, 2) Up.
        _way = MathF.Abs(way.X) > MathF.Abs(way.Y) ? way.X > 0 ? Direction.Right : Direction.Left : way.Y > 0 ? Direction.Up : Direction.Down;
        _pointer = pointer;
        _controller?.VirtualMoveStart(_way);
    }

    void LetGo(int pointer, Vector2 place)
    {
        // After a second finger presses, the first one's release is ignored.
        if (pointer != _pointer) return;
        _pointer = null;
        _controller?.VirtualMoveCancel(_way);
    }
}
