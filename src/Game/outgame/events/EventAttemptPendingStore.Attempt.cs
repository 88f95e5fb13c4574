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

        /// <summary>The run was won, and its reward isn't paid yet.</summary>
        public bool cleared;

        /// <summary>
        /// The server was paid, and it gives back. Otherwise the game has paid by itself, or nothing.
        /// </summary>
        public bool useServerEntryRefundV2;
        public bool beginPending;
        public bool serverEntryAuthorized;
        public bool serverCharged;
        public bool runStarted;
        public bool refundRequested;
        public string appVersion = "";

        /// <summary>
        /// The start of the game in which the entry was made. An entry of another start was interrupted.
        /// </summary>
        public string clientSessionId = "";
        public string expectedEntryCostType = "";
        public int expectedEntryCostAmount;

        /// <summary>
        /// The checkpoint of the old challenge that a lost run has passed and the server hasn't paid yet; 0 for none.
        /// </summary>
        public int owedCheckpointFloor;

        /// <summary>The server still owes something for this entry.</summary>
        public bool IsOwed => cleared || owedCheckpointFloor > 0;

        public bool IsClassic => string.Equals(mode, nameof(GameModeType.Classic), StringComparison.OrdinalIgnoreCase);
    }

    public enum V2BeginDisposition
    {
        Success = 0,

        /// <summary>The server can't be paid at all.</summary>
        DefinitiveUnavailable = 1,
        Rejected = 2,

        /// <summary>Nobody knows whether the entry was paid. It stays, and the server is asked again.</summary>
        RetryRequired = 3,
    }

    /// <param name="response">Null without an answer.</param>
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
        /// <summary>Nobody knows whether the reward was paid. The server is asked again.</summary>
        Owed,
        Paid,
        EndedWithoutReward,
    }

    /// <param name="Answer">Null without an answer.</param>
    public sealed record ClaimResult(ClaimOutcome Outcome, RunClaimEventRewardResponse? Answer = null);

    sealed class PendingListJson
    {
        /// <summary>The oldest entry comes first.</summary>
        public List<PendingEventAttempt> items = [];
    }

    /// <summary>Tells this start of the game from others.</summary>
    sealed class Session
    {
        public string Id { get; } = Guid.NewGuid().ToString("N");
    }
}
