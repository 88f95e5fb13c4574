public partial class RoomController
{
    /// <summary>
    /// Enemies that were announced. The code that reserves them must also complete the reservation, even if none came.
    /// </summary>
    public sealed class EnemySpawnReservation(
        RoomController owner,
        int expectedCount,
        bool allowForceClear,
        string? sourceTag
    )
    {
        public RoomController Owner { get; } = owner;
        public int ExpectedCount { get; } = expectedCount;

        /// <summary>The room can be cleared without them if all others are dead.</summary>
        public bool AllowForceClear { get; } = allowForceClear;

        /// <summary>Names the cause in logs.</summary>
        public string? SourceTag { get; } = sourceTag;
        public bool IsResolved { get; private set; }

        internal void MarkResolved() => IsResolved = true;
    }
}
