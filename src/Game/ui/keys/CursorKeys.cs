using System.Numerics;
using Engine;

/// <summary>
/// The keys, and the buttons of a game pad, that lead the frame of <see cref="KeyCursor"/>. Held down, they repeat.
/// </summary>
sealed class CursorKeys(Component owner, Input input)
{
    const float FirstPauseSeconds = 0.4f,
        PauseSeconds = 0.12f;

    readonly InputAction _next = input.Add(owner, "next", Key.Tab, Key.ControllerRightShoulder),
        _previous = input.Add(owner, "previous", Key.ControllerLeftShoulder);
    readonly (InputAction Action, Vector2 Way)[] _ways =
    [
        (input.Add(owner, "cursor up", Key.Up, Key.W, Key.ControllerUp, Key.StickUp), new(0, 1)),
        (input.Add(owner, "cursor down", Key.Down, Key.S, Key.ControllerDown, Key.StickDown), new(0, -1)),
        (input.Add(owner, "cursor left", Key.Left, Key.A, Key.ControllerLeft, Key.StickLeft), new(-1, 0)),
        (input.Add(owner, "cursor right", Key.Right, Key.D, Key.ControllerRight, Key.StickRight), new(1, 0)),
    ];

    InputAction? _held;
    double _nextMove;

    public InputAction Confirm { get; } =
        input.Add(owner, "confirm", Key.Enter, Key.PadEnter, Key.Space, Key.ControllerSouth);

    /// <summary>Whether the last direction came from a key that was held down, and not from a new press.</summary>
    public bool IsRepeated { get; private set; }

    /// <summary>Gives the arrows back to the hero.</summary>
    public InputAction Leave { get; } =
        input.Add(owner, "leave", Key.Escape, Key.ControllerEast, Key.ControllerBack, Key.ControllerStart);

    /// <summary>
    /// True while the player walks with the letter keys. Around the camp, only the arrows lead the frame.
    /// </summary>
    public bool IsWalking => input.IsDown(Key.W) || input.IsDown(Key.A) || input.IsDown(Key.S) || input.IsDown(Key.D);

    /// <summary>How far the keys lead from button to button: 1 on, -1 back, 0 nowhere.</summary>
    public int Steps
    {
        get
        {
            if (_previous.WasPressed)
                return -1;
            if (!_next.WasPressed)
                return 0;
            return input.IsDown(Key.LeftShift) || input.IsDown(Key.RightShift) ? -1 : 1;
        }
    }

    /// <summary>The direction in which the keys lead just now; null for none.</summary>
    /// <param name="isLed">
    /// Whether keys have led the frame somewhere. If not, a held key still lets the hero walk.
    /// </param>
    public Vector2? TakeWay(Clock clock, bool isLed)
    {
        // He was walking when the frame came, and doesn't mean to lead it.
        if (!isLed)
            _held = null;
        foreach ((InputAction action, Vector2 way) in _ways)
        {
            bool goesOn = action == _held && action.IsHeld && clock.IsRealOver(_nextMove);
            if (!action.WasPressed && !goesOn)
                continue;
            IsRepeated = !action.WasPressed;
            _held = action;
            _nextMove = clock.RealTime + (IsRepeated ? PauseSeconds : FirstPauseSeconds);
            return way;
        }
        return null;
    }
}
