public static partial class EventAttemptPendingStore
{
    /// <summary>
    /// One entry, as it is stored on the device. Whoever only wants to know how far it is asks <see cref="State"/>.
    /// </summary>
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

        /// <summary>The stored name of <see cref="ServerTakesPrice"/>.</summary>
        public bool useServerEntryRefundV2;
        public bool beginPending;
        public bool serverEntryAuthorized;
        public bool serverCharged;
        public bool runStarted;
        public bool refundRequested;
        public string appVersion = "";

        /// <summary>
        /// Names the start of the game in which the entry was made. A run of an earlier start was interrupted.
        /// </summary>
        public string clientSessionId = "";
        public string expectedEntryCostType = "";
        public int expectedEntryCostAmount;

        /// <summary>
        /// The last checkpoint that a run through the challenge has passed, while the server still owes its reward; 0
        /// for none. It is asked for that when the run is over.
        /// </summary>
        public int owedCheckpointFloor;

        /// <summary>
        /// The server charges the entry, and refunds it. Otherwise the game has charged it itself, or it was free.
        /// </summary>
        public bool ServerTakesPrice => useServerEntryRefundV2;

        public EntryState State =>
            cleared || owedCheckpointFloor > 0 ? EntryState.Owed
            : refundRequested ? EntryState.GoingBack
            : runStarted || !ServerTakesPrice ? EntryState.Playing
            : EntryState.Wished;

        /// <summary>The server still owes a reward for this entry.</summary>
        public bool IsOwed => State == EntryState.Owed;

        /// <summary>Otherwise its run, if it had one, was interrupted by the end of the game.</summary>
        public bool IsOfThisStart => clientSessionId == EntryList.ThisStart;

        /// <summary>Its run isn't over: it is played, or was interrupted and can go on.</summary>
        public bool CanGoOn => SaveLoadDataManager.Instance.Continues.Open?.progress.currentEventAttemptId == attemptId;

        public bool IsClassic => string.Equals(mode, nameof(GameModeType.Classic), StringComparison.OrdinalIgnoreCase);
    }

    public enum V2BeginDisposition
    {
        Success = 0,

        /// <summary>The server doesn't charge entries, and has taken nothing.</summary>
        DefinitiveUnavailable = 1,
        Rejected = 2,

        /// <summary>
        /// It isn't known whether the entry was paid. It stays in the list, and the server is asked again.
        /// </summary>
        RetryRequired = 3,
    }

    /// <param name="response">Null without an answer.</param>
    public sealed record V2BeginAttemptResult(
        V2BeginDisposition disposition,
        RunBeginEventAttemptV2Response? response = null,
        string? error = null
    )
    {
        /// <summary>The error is no reason of the server, but a text for the log.</summary>
        internal bool IsUnanswered { get; init; }
    }

    /// <param name="terminal">The entry is settled, and was forgotten.</param>
    /// <param name="refunded">What was paid has come back.</param>
    public sealed record V2RefundAttemptResult(
        bool terminal,
        bool refunded,
        string error = "",
        RunRefundEventAttemptV2Response? response = null
    );

    public enum ClaimOutcome
    {
        /// <summary>It isn't known whether the reward was paid, so the server is asked again.</summary>
        Owed,
        Paid,
        EndedWithoutReward,
    }

    /// <param name="Answer">Null without an answer.</param>
    public sealed record ClaimResult(ClaimOutcome Outcome, RunClaimEventRewardResponse? Answer = null);

    internal sealed class PendingListJson
    {
        /// <summary>The oldest entry comes first.</summary>
        public List<PendingEventAttempt> items = [];
    }
}
