using Engine;

/// <summary>
/// A clock that runs only while the hero fights in the room. Traps use it, so that they stop with the fight and go on
/// from the same point.
/// </summary>
public sealed class CombatClock(RoomController room)
{
    /// <summary>Times that differ by less are the same moment, summed up in different ways.</summary>
    const double Same = 1e-5;

    /// <summary>Seconds of fighting so far.</summary>
    public double Time { get; private set; }

    public bool IsOver(double end) => Time >= end - Same;

    internal void Advance()
    {
        if (TrapCombatState.IsActiveCombat(room))
            Time += room.Clock.Scale / (double)Clock.StepsPerSecond;
    }
}
