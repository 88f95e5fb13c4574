public static partial class EventAttemptPendingStore
{
    /// <summary>One entry, as it is kept.</summary>
    public sealed class PendingEventAttempt
    {
        public string attemptId = "";

        /// <summary>The name of a <see cref="GameModeType"/>.</summary>
        public string mode = "";
        public int level = 1;
        public int rewardMultiplier = 1;
        public int eventRewardMultiplier = 1;
        public string eventRewardBoostId = "";

        /// <summary>What was paid; empty and 0 until the server has said so.</summary>
        public string entryCostType = "";
        public int entryCostAmount;
        public bool entryViaDailyAdSlot;

        /// <summary>Won, and its reward is still to be had.</summary>
        public bool cleared;

        /// <summary>The server was paid and gives back. Without it the game has paid by itself, or nothing.</summary>
        public bool useServerEntryRefundV2;
        public bool beginPending;
        public bool serverEntryAuthorized;
        public bool serverCharged;
        public bool runStarted;
        public bool refundRequested;
        public string appVersion = "";

        /// <summary>
        /// The start of the game in which it was made. Whoever finds another one here was interrupted.
        /// </summary>
        public string clientSessionId = "";
        public string expectedEntryCostType = "";
        public int expectedEntryCostAmount;

        /// <summary>
        /// Lost behind this floor of the old challenge, and the server hasn't paid for it yet; 0 for none.
        /// </summary>
        public int owedCheckpointFloor;

        /// <summary>The server has still something to give for it.</summary>
        public bool IsOwed => cleared || owedCheckpointFloor > 0;

        public bool IsClassic => string.Equals(mode, nameof(GameModeType.Classic), StringComparison.OrdinalIgnoreCase);
    }

    public enum V2BeginDisposition
    {
        Success = 0,

        /// <summary>The server can't be paid at all.</summary>
        DefinitiveUnavailable = 1,
        Rejected = 2,

        /// <summary>Nobody knows whether it was paid. It stays, and is asked for again.</summary>
        RetryRequired = 3,
    }

    /// <param name="response">As far as there was one.</param>
    public sealed record V2BeginAttemptResult(
        V2BeginDisposition disposition,
        RunBeginEventAttemptV2Response? response = null,
        string? error = null
    );

    /// <param name="terminal">Nothing is left to be done.</param>
    /// <param name="refunded">What was paid has come back.</param>
    public sealed record V2RefundAttemptResult(
        bool terminal,
        bool refunded,
        string error = "",
        RunRefundEventAttemptV2Response? response = null
    );

    public enum ClaimOutcome
    {
        /// <summary>Nobody knows. It is asked for again.</summary>
        Owed,
        Paid,
        EndedWithoutReward,
    }

    /// <param name="Answer">As far as there was one.</param>
    public sealed record ClaimResult(ClaimOutcome Outcome, RunClaimEventRewardResponse? Answer = null);

    sealed class PendingListJson
    {
        /// <summary>The oldest first.</summary>
        public List<PendingEventAttempt?>? items = [];
    }

    /// <summary>Another start of the game is another one.</summary>
    sealed class Session
    {
        public string Id { get; } = Guid.NewGuid().ToString("N");
    }
}
