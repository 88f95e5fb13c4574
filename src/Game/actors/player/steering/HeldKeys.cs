using System.Numerics;
using Engine;

/// <summary>Tells the presses of the keys that steer the hero. Several may be down at once.</summary>
sealed class HeldKeys(PlayerController steering)
{
    /// <summary>Those that are down, by their way.</summary>
    readonly Dictionary<Vector2, Press> _down = [];

    public void Listen()
    {
        InputDirection keys = Game.Of<PlayerInputAction>().Move;
        keys.Began += Begin;
        keys.Resumed += Resume;
        keys.Ended += End;
        keys.Passed += End;
        keys.Lost += Lose;
    }

    public void StopListening()
    {
        InputDirection keys = Game.Of<PlayerInputAction>().Move;
        keys.Began -= Begin;
        keys.Resumed -= Resume;
        keys.Ended -= End;
        keys.Passed -= End;
        keys.Lost -= Lose;
    }

    public void Forget() => _down.Clear();

    void Begin(Vector2 way) => Hold(way, new(DirUtil.ConvertInputToDirection(way)));

    /// <summary>
    /// A key that was held all the time counts again, since the one that had replaced it was let go. It can go on to
    /// charge, but the hero would step twice if two fingers that leave together were two taps.
    /// </summary>
    void Resume(Vector2 way)
    {
        if (steering.HeldPress.Now is not null)
            return;
        var press = new Press(DirUtil.ConvertInputToDirection(way));
        press.Spend();
        Hold(way, press);
    }

    /// <summary>
    /// Lets a key count that the player still holds though the presses were forgotten. Its end counts, too.
    /// </summary>
    public void TakeUp()
    {
        Vector2 way = Game.Of<PlayerInputAction>().Move.Way;
        if (way != Vector2.Zero)
            Resume(way);
    }

    void Hold(Vector2 way, Press press)
    {
        steering.HeldPress.Begin(press);
        _down[way] = press;
    }

    void End(Vector2 way)
    {
        if (_down.Remove(way, out Press? press))
            steering.HeldPress.End(press);
    }

    void Lose(Vector2 way)
    {
        if (_down.Remove(way, out Press? press))
            steering.HeldPress.Abort(press);
    }
}
