/// <summary>Moves with the game, and on while nobody plays.</summary>
sealed class RestedClock : TimeProvider
{
    DateTimeOffset _now = new(2026, 1, 1, 0, 0, 0, TimeSpan.Zero);

    public void Rest(TimeSpan time) => _now += time;
    public override DateTimeOffset GetUtcNow() => _now;
}
