public partial class RoomController
{
    /// <summary>Enemies that are about to come. Whoever reserves completes it, also when nobody came.</summary>
    public sealed class EnemySpawnReservation(
        RoomController owner,
        int expectedCount,
        bool allowForceClear,
        string? sourceTag
    )
    {
        public RoomController Owner { get; } = owner;
        public int ExpectedCount { get; } = expectedCount;

        /// <summary>The room may be cleared without them.</summary>
        public bool AllowForceClear { get; } = allowForceClear;

        /// <summary>Who reserved, for those who read logs.</summary>
        public string? SourceTag { get; } = sourceTag;
        public bool IsResolved { get; private set; }

        internal void MarkResolved() => IsResolved = true;
    }
}
