using Engine;

/// <summary>
/// Runs only while the hero fights in the room. What goes by it sleeps and wakes with the fight, and loses no time.
/// </summary>
public sealed class CombatClock(RoomController room)
{
    /// <summary>Ends that were reached in different ways count as the same moment.</summary>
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
