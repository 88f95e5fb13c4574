using Engine;

/// <summary>
/// Limits the time in a room: first its foes are killed, and if nobody has left it some time later, there seems to be
/// no way out.
/// </summary>
sealed class RoomPatience(Clock clock, RoomController room, double longestSeconds)
{
    readonly double _entered = clock.RealTime;
    bool _hasHelped;

    double Seconds => clock.RealTime - _entered;

    public bool IsOver => Seconds > longestSeconds * 1.5;

    /// <summary>Kills the foes of a room that takes too long.</summary>
    /// <param name="tell">Called just before that.</param>
    public void Help(Action tell)
    {
        if (_hasHelped || Seconds <= longestSeconds)
            return;
        _hasHelped = true;
        tell();
        room.KillAllEnemies();
    }
}
