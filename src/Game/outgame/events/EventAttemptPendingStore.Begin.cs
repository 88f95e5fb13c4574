/*
 * An entry is written down by GetOrCreateV2BeginIntent first, and TryBeginV2Async then asks the
 * server to open it. The answer is checked field by field in TakeBegin, while a failed call goes
 * to TakeBeginProblem. Both end in a disposition that tells the caller whether to play, ask again,
 * give up or charge the entry another way. The attempt id ties the stored entry, the request and
 * any refund together, so a retry must pass on the same attempt.
 */
using Engine;
using OutGame.Backend;

/// <summary>How the server is paid for an entry.</summary>
public static partial class EventAttemptPendingStore
{
    const string NoUsableAnswer = "INVALID_BEGIN_RESPONSE";

    /// <summary>
    /// Stores the entry before the server is asked for it. A second try for the same one finds it again, so that it
    /// can't be paid twice. Other entries that were never played are refunded.
    /// </summary>
    public static PendingEventAttempt GetOrCreateV2BeginIntent(
        string mode,
        int level,
        int rewardMultiplier,
        string expectedEntryCostType,
        int expectedEntryCostAmount,
        bool entryViaDailyAdSlot
    )
    {
        // Serves as the pattern to search with, and is stored only if no match is found. Its
        // numbers are raised to their minimum first, so a repeated call with level 0 still matches
        // the entry stored with level 1.
        var wished = new PendingEventAttempt
        {
            attemptId = NewId,
            mode = mode,
            level = Math.Max(1, level),
            rewardMultiplier = Math.Max(1, rewardMultiplier),
            entryViaDailyAdSlot = entryViaDailyAdSlot,
            useServerEntryRefundV2 = true,
            beginPending = true,
            appVersion = Application.Version,
            clientSessionId = SessionId,
            expectedEntryCostType = expectedEntryCostType,
            expectedEntryCostAmount = Math.Max(0, expectedEntryCostAmount),
        };
        // Only unplayed, unsettled entries of this start of the game are considered; those of
        // another start are left alone here. The list shares its objects with entries, so marking
        // one below also changes what Save writes.
        List<PendingEventAttempt> entries = Load(),
            open = entries.FindAll(static entry =>
                entry is { ServerTakesPrice: true, runStarted: false, refundRequested: false, cleared: false }
                && entry.clientSessionId == SessionId
            );
        // The newest match is kept. Older matches stay in open and are given back like the other
        // stale entries.
        PendingEventAttempt? same = open.FindLast(entry => IsForTheSame(entry, wished));
        if (same is not null)
            open.Remove(same);
        foreach (PendingEventAttempt stale in open)
            stale.refundRequested = true;
        if (same is null)
            Append(entries, wished);
        // The refund marks and the new entry are stored before any refund starts. A marked entry
        // no longer passes the filter above, so a later call can't pick it up for reuse.
        Save(entries);
        foreach (PendingEventAttempt stale in open)
            TryRefundV2Async(stale.attemptId, Failure).Watch("giving back an entry that was never played");
        if (same is not null)
            Log.Warning("[EventAttempt][EntryRefundV2] reusing unresolved begin attempt=" + same.attemptId);
        return same ?? wished;
    }

    /// <summary>
    /// Success means the entry is open, and RetryRequired that the same attempt is still unsettled.
    /// Only DefinitiveUnavailable clears the way for the game to charge by itself.
    /// </summary>
    public static async Task<V2BeginAttemptResult> TryBeginV2Async(PendingEventAttempt attempt)
    {
        if (attempt is not { ServerTakesPrice: true, attemptId: { Length: > 0 } id })
            return new(V2BeginDisposition.Rejected, error: "INVALID_PENDING_ATTEMPT");
        // Without a copy, nobody would give back what was paid for an entry that was never played.
        if (!Game.Of<KeyValueStore>().Flush())
            return new(V2BeginDisposition.RetryRequired, error: "The disk refuses the entry.");
        ServerAnswer<RunBeginEventAttemptV2Response> said = await BackendClient.Ask(
            BackendClients.Save.BeginPaidEventEntryAsync(RequestFor(attempt), CancellationToken.None)
        );
        return said.Problem is { } problem
            ? await TakeBeginProblem(id, problem)
            : await TakeBegin(attempt, said.OrFail());
    }

    static RunBeginEventAttemptV2Request RequestFor(PendingEventAttempt attempt) =>
        new()
        {
            attemptId = attempt.attemptId,
            mode = attempt.mode,
            level = Math.Max(1, attempt.level),
            rewardMultiplier = Math.Max(1, attempt.rewardMultiplier),
            appVersion = VersionOf(attempt),
            expectedEntryCostType = attempt.expectedEntryCostType,
            expectedEntryCostAmount = Math.Max(0, attempt.expectedEntryCostAmount),
            entryViaDailyAdSlot = attempt.entryViaDailyAdSlot,
        };

    static async Task<V2BeginAttemptResult> TakeBegin(
        PendingEventAttempt attempt,
        RunBeginEventAttemptV2Response answer
    )
    {
        string id = attempt.attemptId;
        // An answer that passes is recorded in the stored entry before Success is returned, so
        // what was paid is known before the run begins.
        if (IsEntry(answer, attempt))
        {
            MarkV2BeginAcknowledged(id, answer);
            return new(V2BeginDisposition.Success, answer);
        }
        string error = string.IsNullOrEmpty(answer.error) ? NoUsableAnswer : answer.error;
        if (IsV2UnavailableError(error))
            return await ResolveUnavailableBeginBeforeFallbackAsync(id, answer, error);
        // The server took or opened something other than what was asked, for example 3 keys
        // charged with only 2 to be refunded. It is recorded as paid and a refund is started
        // without waiting for it, so the caller hears RetryRequired and not Rejected.
        if (!answer.terminal && (answer.entryAuthorized || answer.charged))
        {
            MarkV2BeginAcknowledged(id, answer);
            TryRefundV2Async(id, Failure).Watch("giving back an entry that was paid wrongly");
            return new(V2BeginDisposition.RetryRequired, answer, error);
        }
        // Reached when the answer is terminal, or neither authorized nor charged anything.
        MarkResolved(id);
        return new(V2BeginDisposition.Rejected, answer, error);
    }

    /// <summary>
    /// The attempt id is left out, since the wished entry has just been given a new one. A change
    /// in any compared field, even the expected price, makes it another entry.
    /// </summary>
    static bool IsForTheSame(PendingEventAttempt entry, PendingEventAttempt wished) =>
        entry.mode == wished.mode
        && entry.level == wished.level
        && entry.rewardMultiplier == wished.rewardMultiplier
        && entry.entryViaDailyAdSlot == wished.entryViaDailyAdSlot
        && entry.expectedEntryCostType == wished.expectedEntryCostType
        && entry.expectedEntryCostAmount == wished.expectedEntryCostAmount;

    static async Task<V2BeginAttemptResult> TakeBeginProblem(string id, Exception problem)
    {
        // A missing or disabled function is told apart first, because only that may lead to
        // DefinitiveUnavailable.
        if (IsDefinitiveV2Unavailable(problem))
            return await ResolveUnavailableBeginBeforeFallbackAsync(id, null, problem.Message);
        // A refusal in the 400s that has a code is reported by that code, anything else by its
        // message. The disposition is the same for both.
        string error = problem is BackendApiException { HttpStatus: >= 400 and < 500, Code.Length: > 0 } refusal
            ? refusal.Code
            : problem.Message;
        // The entry may have been paid all the same.
        return new(V2BeginDisposition.RetryRequired, error: error);
    }

    /// <summary>
    /// Whether the answer opens the entry that was asked for. Either keys were paid, and just as many would be
    /// refunded, or it was today's entry for an advertisement, for which the refund is one key.
    /// </summary>
    static bool IsEntry(RunBeginEventAttemptV2Response answer, PendingEventAttempt attempt) =>
        answer is { ok: true, terminal: false, entryAuthorized: true, keyBalances: not null }
        && !string.IsNullOrWhiteSpace(answer.entryCostType)
        && answer.entryViaDailyAdSlot == attempt.entryViaDailyAdSlot
        && answer.refundKeyType == answer.entryCostType
        && (
            answer.entryViaDailyAdSlot
                ? answer is { charged: false, entryCostAmount: 0, refundAmount: 1 }
                : answer is { charged: true, entryCostAmount: >= 1 } && answer.refundAmount == answer.entryCostAmount
        );

    /// <summary>
    /// Copies what the server says it took into the stored entry, so it also serves answers that
    /// TakeBegin doesn't accept.
    /// </summary>
    static void MarkV2BeginAcknowledged(string id, RunBeginEventAttemptV2Response answer) => Change(id, entry =>
        {
            entry.beginPending = false;
            entry.serverCharged = answer.charged;
            // A charge counts as authorization even if the answer doesn't say so.
            entry.serverEntryAuthorized = answer.charged || answer.entryAuthorized;
            // A missing multiplier of 0 becomes 1, and one above the highest is cut down to it.
            entry.eventRewardMultiplier = Math.Clamp(answer.eventRewardMultiplier, 1, ModeBoost.HighestMultiplier);
            entry.eventRewardBoostId = answer.eventRewardBoostId;
            entry.entryCostType = answer.entryCostType;
            entry.entryCostAmount = Math.Max(0, answer.entryCostAmount);
        });

    /// <summary>
    /// Called when the server can't charge entries at all. The game may charge this one itself only once it is certain
    /// that the server has taken nothing.
    /// </summary>
    static async Task<V2BeginAttemptResult> ResolveUnavailableBeginBeforeFallbackAsync(
        string id,
        RunBeginEventAttemptV2Response? answer,
        string error
    )
    {
        // The refund is asked for even though no payment is known, because its terminal answer is
        // what settles the matter. Whether anything came back makes no difference.
        V2RefundAttemptResult refund = await TryRefundV2Async(id, Failure);
        if (refund.terminal)
            return new(V2BeginDisposition.DefinitiveUnavailable, answer, error);
        Log.Warning(
            "[EventAttempt][EntryRefundV2] unavailable begin could not be terminally cancelled; V1 fallback "
                + $"blocked attempt={id} beginError={error} settlementError={refund.error}"
        );
        // The refund's error goes first, as it is what blocks the fallback; the begin error stands
        // in when that is empty.
        return new(V2BeginDisposition.RetryRequired, answer, refund.error.Length > 0 ? refund.error : error);
    }

    static bool IsV2UnavailableError(string text) =>
        ContainsAny(text, "FEATURE_DISABLED", "FUNCTION_NOT_FOUND", "ENDPOINT_NOT_FOUND");

    /// <summary>
    /// The cases are tried from the top, so a NOT_FOUND code gets its own look only when the status
    /// isn't 404. It must then mention a function, or else something other than the endpoint may be
    /// missing.
    /// </summary>
    static bool IsDefinitiveV2Unavailable(Exception problem) =>
        problem switch
        {
            BackendCallException { HttpStatus: 404 } or BackendApiException { HttpStatus: 404 } => true,
            BackendApiException { IsFeatureDisabledError: true } => true,
            BackendApiException { Code: "NOT_FOUND" } refusal when ContainsAny(refusal.RawBody, "function") => true,
            _ => IsV2UnavailableError(problem.Message),
        };

    /// <summary>
    /// Finds a part anywhere in the text and in any case, so a code wrapped in a longer message is
    /// recognized too.
    /// </summary>
    static bool ContainsAny(string text, params ReadOnlySpan<string> parts)
    {
        foreach (string part in parts)
            if (text.Contains(part, StringComparison.OrdinalIgnoreCase))
                return true;
        return false;
    }

    /// <summary>
    /// The version stored with the entry goes first, so a retry sends the same one.
    /// </summary>
    static string VersionOf(PendingEventAttempt attempt) =>
        string.IsNullOrEmpty(attempt.appVersion) ? Application.Version : attempt.appVersion;
}
