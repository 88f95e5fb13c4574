using Engine;

/// <summary>
/// Tells each way in which the player steers, by keys, pad, swipes or the mouse. Also while the hero is locked, for
/// whoever holds him and waits for that.
/// </summary>
sealed class SteeredWays
{
    public SteeredWays()
    {
        InputDirection keys = Game.Of<PlayerInputAction>().Move;
        keys.Began += way => Begun?.Invoke(DirUtil.ConvertInputToDirection(way));
        keys.Ended += way => Ended?.Invoke(DirUtil.ConvertInputToDirection(way));
        keys.Lost += way => Ended?.Invoke(DirUtil.ConvertInputToDirection(way));
        ScreenPresses screen = Game.Own<ScreenPresses>();
        screen.Begun += way => Begun?.Invoke(way);
        screen.Ended += way => Ended?.Invoke(way);
    }

    public event Action<Direction>? Begun,
        Ended;
}
