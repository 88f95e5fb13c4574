/// <summary>Enemies that are about to come. The room isn't clear while it waits for them.</summary>
public partial class RoomController
{
    int pendingEnemySpawnReservations;

    /// <summary>Null for none. Whoever reserves completes it, also when nobody came.</summary>
    public EnemySpawnReservation? ReserveEnemySpawns(int expectedCount, bool allowForceClear, string? sourceTag = null)
    {
        if (expectedCount < 1) return null;
        pendingEnemySpawnReservations += expectedCount;
        return new(this, expectedCount, allowForceClear, sourceTag);
    }

    /// <summary>Again, it does nothing.</summary>
    public void CompleteSpawnReservation(EnemySpawnReservation? reservation)
    {
        if (reservation is not { IsResolved: false } || reservation.Owner != this) return;
        pendingEnemySpawnReservations = Math.Max(0, pendingEnemySpawnReservations - reservation.ExpectedCount);
        reservation.MarkResolved();
    }

    public sealed class EnemySpawnReservation(RoomController owner, int expectedCount, bool allowForceClear, string? sourceTag)
    {
        public RoomController Owner { get; } = owner;
        public int ExpectedCount { get; } = expectedCount;

        /// <summary>The room may be cleared without them.</summary>
        public bool AllowForceClear { get; } = allowForceClear;

        /// <summary>Who reserved, for those who read logs.</summary>
        public string? SourceTag { get; } = sourceTag;
        public bool IsResolved { get; private set; }

        public void MarkResolved() => IsResolved = true;
    }
}
