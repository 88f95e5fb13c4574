using System.Numerics;

namespace Engine;

/// <summary>Four actions that each mean a way. Several may be held at once.</summary>
public sealed class InputDirection
{
    public InputDirection(InputAction up, InputAction down, InputAction left, InputAction right)
    {
        Listen(up, Vector2.UnitY);
        Listen(down, -Vector2.UnitY);
        Listen(left, -Vector2.UnitX);
        Listen(right, Vector2.UnitX);
    }

    public event Action<Vector2>? Began,
        Ended;

    /// <inheritdoc cref="InputAction.Lost"/>
    public event Action<Vector2>? Lost;

    void Listen(InputAction action, Vector2 way)
    {
        action.Pressed += () => Began.Tell(way, "input");
        action.Released += () => Ended.Tell(way, "input");
        action.Lost += () => Lost.Tell(way, "input");
    }
}
