using Engine;

/// <summary>What happens in a run, told to whoever listens.</summary>
public partial class EventManager
{
    public Action? OnStatsRecalculated;

    public static EventManager? Instance => Game.Find<EventManager>();
}
