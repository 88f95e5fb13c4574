/*
 * Names an entry into the border fight and follows it with one telemetry operation. BeginEntry
 * opens the operation, and callers pass it on to the reports of a block, a pending start or an
 * outcome. The two Classify methods turn a server's refusal or an exception into a
 * BorderBlockadeEntryOutcome, which ReportOutcome sends. Once a run is about to begin,
 * ClaimPendingEntryOp puts the operation into the pending slot of RetentionTelemetry, and
 * ReleasePendingEntryOp takes it out again if the start fails. The class itself holds nothing but
 * constants and ready-made outcomes.
 */
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Reports to the telemetry how players enter a fight at the border, or why they couldn't. A report that fails disturbs
/// nobody.
/// </summary>
public static class BorderBlockadeEntryTelemetry
{
    const string KeyResourceId = "DimensionKey",
        SeasonIdPrefix = "border_blockade_";
    const int MaxSeasonKeyLength = 40;

    /// <summary>
    /// Ready-made outcomes that the Classify methods share. They come from Seen, so they name the
    /// client as their authority; refusals by the server are built in Refused.
    /// </summary>
    static readonly BorderBlockadeEntryOutcome _unobserved = Seen(RtActionPhase.Rejected, "fail", RtReason.Unknown),
        _timeout = Seen(RtActionPhase.Timeout, "timeout", RtReason.NetworkTimeout),
        _networkFailure = Seen(RtActionPhase.Rejected, "fail", RtReason.NetworkError),
        _serverError = Seen(RtActionPhase.Rejected, "fail", RtReason.ServerError),
        _locallyBlocked = Seen(RtActionPhase.LocalBlocked, "blocked", RtReason.NotReady),
        _cancelled = Seen(RtActionPhase.Cancelled, "cancelled", RtReason.Cancelled);

    /// <summary>
    /// Builds a key of season, difficulty number and practice flag. The config id
    /// "border_blockade_s-3" with a difficulty of value 2 in practice gives "s_3:d2:p1".
    /// </summary>
    public static string BuildEntryId(
        string? clientConfigId,
        string? eventId,
        BorderBlockadeDifficulty difficulty,
        bool practice
    )
    {
        // A missing config id falls back to the event id. If that is missing too, the season
        // becomes "unknown" below.
        string id = string.IsNullOrEmpty(clientConfigId) ? eventId ?? "" : clientConfigId;
        // An id that is nothing but the prefix is kept whole, since cutting it would leave no
        // name.
        if (id.StartsWith(SeasonIdPrefix, StringComparison.Ordinal) && id.Length > SeasonIdPrefix.Length)
            id = id[SeasonIdPrefix.Length..];
        // Each character becomes exactly one, so the result stays within the limit. Colons turn
        // into underscores too, which keeps the separators of the key unambiguous.
        string season = string.Concat(
            id.Take(MaxSeasonKeyLength).Select(static letter => char.IsAsciiLetterOrDigit(letter) ? letter : '_')
        );
        return $"{(season.Length > 0 ? season : "unknown")}:d{difficulty:D}:p{(practice ? 1 : 0)}";
    }

    public static void ReportEnterPopupViewed(string entryId) =>
        RetentionTelemetry.ReportContent(
            RtContent.BorderBlockade,
            RtContentPhase.Viewed,
            entryId,
            dedup: RtDedup.Visit
        );

    public static void ReportMainPopupOpened(string entryId) =>
        RetentionTelemetry.ReportContent(
            RtContent.BorderBlockade,
            RtContentPhase.Opened,
            entryId,
            dedup: RtDedup.Visit
        );

    /// <summary>Begins the report of an entry. Null when reports are off; the other methods do nothing then.</summary>
    public static RtOp? BeginEntry(string entryId)
    {
        RtOp? op = RetentionTelemetry.BeginAction(RtAction.KeyContentEnter, entryId);
        // Sent even if no operation was begun, and without the dedup by visit that the two popup
        // reports ask for.
        RetentionTelemetry.ReportContent(RtContent.BorderBlockade, RtContentPhase.EntryAttempted, entryId);
        return op;
    }

    public static void ReportBlocked(RtOp? op, string reason) => RetentionTelemetry.ReportLocalBlocked(op, reason);

    public static void ReportKeyShortage(RtOp? op, bool practice, int required, int? available)
    {
        // Practice costs no key, so a shortage would be a misleading reason. It is reported as not
        // ready, without the numbers.
        if (practice)
            ReportBlocked(op, RtReason.NotReady);
        else
            RetentionTelemetry.ReportLocalBlocked(op, RtReason.Insufficient, KeyResourceId, required, available);
    }

    /// <summary>
    /// Names the server as authority for a paid run, but the client for practice.
    /// </summary>
    public static void ReportPending(RtOp? op, bool practice) =>
        RetentionTelemetry.ReportAction(
            op,
            RtActionPhase.Pending,
            "prepare_ok",
            null,
            practice ? RtAuthority.ClientObserved : RtAuthority.ServerSnapshot
        );

    public static void ReportOutcome(RtOp? op, BorderBlockadeEntryOutcome outcome)
    {
        // A local block has a call of its own that takes just the reason; the outcome's result and
        // authority aren't sent then.
        if (outcome.Phase == RtActionPhase.LocalBlocked)
            RetentionTelemetry.ReportLocalBlocked(op, outcome.Reason);
        else
            RetentionTelemetry.ReportAction(op, outcome.Phase, outcome.Result, outcome.Reason, outcome.Authority);
    }

    /// <summary>
    /// Without an answer or an error text nothing certain is known, so the outcome is the
    /// unobserved one. Refusals about the season, difficulty, party or season file count as local
    /// blocks, a changed channel as cancelled, and any other code as a refusal by the server.
    /// </summary>
    public static BorderBlockadeEntryOutcome ClassifyPrepareFailure(bool hasResponse, string? error) =>
        !hasResponse || string.IsNullOrEmpty(error)
            ? _unobserved
            : error switch
            {
                RaidRefusals.UnknownSeason
                or RaidRefusals.NoSuchDifficulty
                or RaidRefusals.NoParty
                or RaidRefusals.NoSeasonFile => _locallyBlocked,
                RaidRefusals.ChannelChanged => _cancelled,
                "NULL_RESPONSE" => _unobserved,
                _ => Refused(error),
            };

    /// <summary>
    /// The order of the cases matters. A BackendApiException with status 503 is a server error,
    /// while one with status 409 that is no auth or app check error falls through to Refused, which
    /// looks at its code. The last case also takes null and unknown exceptions, and judges them by
    /// their message.
    /// </summary>
    public static BorderBlockadeEntryOutcome ClassifyException(Exception? problem) =>
        problem switch
        {
            BackendApiException { HttpStatus: >= 500 }
            or BackendApiException { IsAuthError: true }
            or BackendApiException { IsAppCheckError: true } => _serverError,
            BackendApiException refusal => Refused(refusal.ExactCode),
            OperationCanceledException => _cancelled,
            TimeoutException => _timeout,
            BackendCallException => Normalized(problem) == RtReason.NetworkTimeout ? _timeout : _networkFailure,
            _ => Normalized(problem) switch
            {
                RtReason.NetworkTimeout => _timeout,
                RtReason.NetworkError => _networkFailure,
                _ => _unobserved,
            },
        };

    /// <summary>
    /// Hands the report over to the run that begins, which will end it. False without a report, or if it belongs to
    /// another account.
    /// </summary>
    public static bool ClaimPendingEntryOp(RtOp? op)
    {
        if (op is null)
            return false;
        // A missing owner is compared as an empty id. On a mismatch the report ends here as
        // cancelled and never reaches the pending slot, so it can't be credited to the account now
        // signed in.
        if ((op.OwnerUid ?? "") != AuthRuntimeContext.Uid)
        {
            RetentionTelemetry.ReportAction(
                op,
                RtActionPhase.Cancelled,
                "owner_changed",
                RtReason.Cancelled,
                RtAuthority.ClientObserved
            );
            return false;
        }
        RetentionTelemetry.SetPendingEntryOp(op);
        return true;
    }

    /// <summary>Takes the report back, since no run has begun that could end it.</summary>
    public static void ReleasePendingEntryOp(RtOp? op)
    {
        // Takes the operation only if it is the one that waits. Another entry's operation stays,
        // and a call for one that was never claimed leaves it alone.
        if (RetentionTelemetry.PeekPendingEntryOp() == op)
            RetentionTelemetry.TakePendingEntryOp();
    }

    /// <summary>An outcome that the game has seen by itself, without being told by the server.</summary>
    static BorderBlockadeEntryOutcome Seen(string phase, string result, string reason) =>
        new(phase, result, reason, RtAuthority.ClientObserved);

    /// <summary>
    /// A missing key is told apart as insufficient; other codes share one general reason. The
    /// authority is the server, since it gave the refusal.
    /// </summary>
    static BorderBlockadeEntryOutcome Refused(string code) =>
        new(
            RtActionPhase.Rejected,
            "fail",
            code == RaidRefusals.NoKey ? RtReason.Insufficient : RtReason.ServerRejected,
            RtAuthority.ServerSnapshot
        );

    /// <summary>
    /// Sees only the message of the exception, not its type or any inner exception.
    /// </summary>
    static string? Normalized(Exception? problem) => RetentionTelemetry.NormalizeErrorCode(problem?.Message);
}

/// <summary>What came of an attempt to enter, in the words of the telemetry.</summary>
public readonly record struct BorderBlockadeEntryOutcome(string Phase, string Result, string Reason, string Authority);
