using Engine;

/// <summary>Moves with the game that it follows, or as far as it is told, and on while nobody plays.</summary>
sealed class RestedClock : TimeProvider
{
    DateTimeOffset _now = new(2026, 1, 1, 0, 0, 0, TimeSpan.Zero);
    Clock? _game;

    /// <summary>Time limits of the game need it.</summary>
    public void Follow(Clock game) => (_now, _game) = (GetUtcNow(), game);

    public void Rest(TimeSpan time) => _now += time;

    public override DateTimeOffset GetUtcNow() => _now.AddSeconds(_game?.RealTime ?? 0);
}
