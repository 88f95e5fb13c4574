using Engine;

/// <summary>
/// The keys that steer a hero: the left hand's or the arrows, or the cross or stick of a controller. All of them work
/// at any time.
/// </summary>
public sealed class PlayerInputAction
{
    readonly Input _input;

    public PlayerInputAction(Input input)
    {
        _input = input;
        Move = new(
            Add("up", Key.W, Key.Up, Key.ControllerUp, Key.StickUp),
            Add("down", Key.S, Key.Down, Key.ControllerDown, Key.StickDown),
            Add("left", Key.A, Key.Left, Key.ControllerLeft, Key.StickLeft),
            Add("right", Key.D, Key.Right, Key.ControllerRight, Key.StickRight)
        );
    }

    /// <summary>
    /// Told of each of these keys that goes down: the player steers by keys now, whatever this one does.
    /// </summary>
    public event Action? Pressed;

    public InputDirection Move { get; }

    InputAction Add(string name, params Key[] keys)
    {
        InputAction action = _input.Add(name, keys);
        action.Pressed += () => Pressed.Tell("input", name);
        return action;
    }
}
