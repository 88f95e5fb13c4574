using System.Numerics;

namespace Engine;

/// <summary>
/// Four directions of which one counts: the one pressed last, and when it is released the one held before it.
/// </summary>
public sealed class InputDirection
{
    readonly List<(InputAction Action, Vector2 Way)> _held = [];

    public InputDirection(InputAction up, InputAction down, InputAction left, InputAction right)
    {
        Listen(up, Vector2.UnitY);
        Listen(down, -Vector2.UnitY);
        Listen(left, -Vector2.UnitX);
        Listen(right, Vector2.UnitX);
    }

    /// <summary>A direction was pressed.</summary>
    public event Action<Vector2>? Began;

    /// <summary>A press that was held all the time counts again, since a later one has ended.</summary>
    public event Action<Vector2>? Resumed;

    /// <summary>The key of the direction that counted was released.</summary>
    public event Action<Vector2>? Ended;

    /// <summary>A press that a later one had replaced was released before that.</summary>
    public event Action<Vector2>? Passed;

    /// <inheritdoc cref="InputAction.Lost"/>
    public event Action<Vector2>? Lost;

    /// <summary>Zero when none is held.</summary>
    public Vector2 Way => _held.Count > 0 ? _held[^1].Way : Vector2.Zero;

    void Listen(InputAction action, Vector2 way)
    {
        action.Pressed += () =>
        {
            _held.Add((action, way));
            Began.Tell(way, "input");
        };
        action.Released += () =>
        {
            int at = _held.FindIndex(held => held.Action == action);
            bool counted = at == _held.Count - 1;
            _held.RemoveAt(at);
            if (!counted)
            {
                Passed.Tell(way, "input");
                return;
            }
            Ended.Tell(way, "input");
            if (_held.Count > 0)
                Resumed.Tell(Way, "input");
        };
        action.Lost += () =>
        {
            _held.RemoveAll(held => held.Action == action);
            Lost.Tell(way, "input");
        };
    }
}
