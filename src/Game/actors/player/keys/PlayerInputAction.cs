using Engine;

/// <summary>
/// The keys that steer a hero: the left hand's or the arrows, or the cross or stick of a controller. All of them work
/// at any time.
/// </summary>
public sealed class PlayerInputAction(Input input)
{
    public InputDirection Move { get; } =
        new(
            input.Add("up", Key.W, Key.Up, Key.ControllerUp, Key.StickUp),
            input.Add("down", Key.S, Key.Down, Key.ControllerDown, Key.StickDown),
            input.Add("left", Key.A, Key.Left, Key.ControllerLeft, Key.StickLeft),
            input.Add("right", Key.D, Key.Right, Key.ControllerRight, Key.StickRight)
        );
}
