/// <summary>Entries into special modes that were paid, until their outcome is settled.</summary>
public static partial class EventAttemptPendingStore
{
    public sealed partial class PendingEventAttempt
    {
        /// <summary>The name of a <see cref="GameModeType"/>.</summary>
        public string mode = "";
        public int rewardMultiplier = 1;
        public int entryCostAmount;
    }
}
