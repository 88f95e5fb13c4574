using Engine;

/// <summary>
/// How long a room may last: then its foes are felled, and if nobody leaves it even so, there is no way out.
/// </summary>
sealed class RoomPatience(Clock clock, RoomController room, double longestSeconds)
{
    readonly double _entered = clock.RealTime;
    bool _hasHelped;

    public double Seconds => clock.RealTime - _entered;

    public bool IsOver => Seconds > longestSeconds * 1.5;

    /// <summary>Fells the foes of a room that lasts too long.</summary>
    /// <param name="tell">Says it before they fall.</param>
    public void Help(Action tell)
    {
        if (_hasHelped || Seconds <= longestSeconds)
            return;
        _hasHelped = true;
        tell();
        room.KillAllEnemies();
    }
}
