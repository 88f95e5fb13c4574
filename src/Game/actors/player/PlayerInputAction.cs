using Engine;

/// <summary>
/// What steers a hero: the left hand or the arrows, a pad's cross or its stick. All at once, since one plays.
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
