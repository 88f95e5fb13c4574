/*
 * Makes a press for each way that begins, and keeps it by that way, so that the very same press
 * can be ended when the keys end it, or aborted when they lose it.
 */
using System.Numerics;
using Engine;

/// <summary>Tells the presses of the keys that steer the hero.</summary>
sealed class HeldKeys(HeldPresses presses)
{
    /// <summary>Those that are down, by their way.</summary>
    readonly Dictionary<Vector2, Press> _down = [];

    public void Listen()
    {
        InputDirection keys = Game.Of<PlayerInputAction>().Move;
        keys.Began += Begin;
        keys.Ended += End;
        keys.Lost += Lose;
    }

    public void StopListening()
    {
        InputDirection keys = Game.Of<PlayerInputAction>().Move;
        keys.Began -= Begin;
        keys.Ended -= End;
        keys.Lost -= Lose;
        _down.Clear();
    }

    void Begin(Vector2 way) => presses.Begin(_down[way] = new(DirUtil.ConvertInputToDirection(way)));

    void End(Vector2 way)
    {
        // A way without an entry, such as one begun before StopListening cleared them, tells
        // nothing.
        if (_down.Remove(way, out Press? press))
            presses.End(press);
    }

    void Lose(Vector2 way)
    {
        if (_down.Remove(way, out Press? press))
            presses.Abort(press);
    }
}
