using System.Buffers;
using Engine;
using OutGame.Backend;
using static EventAttemptPendingStore;

/// <summary>Lets the server take the price of an entry.</summary>
static class EntryPayment
{
    const string NoUsableAnswer = "INVALID_BEGIN_RESPONSE";

    /// <summary>What a server says that doesn't charge entries at all.</summary>
    static readonly SearchValues<string> _unavailable = SearchValues.Create(
        ["FEATURE_DISABLED", "FUNCTION_NOT_FOUND", "ENDPOINT_NOT_FOUND"],
        StringComparison.OrdinalIgnoreCase
    );

    /// <summary>
    /// Stores the entry before the server is asked for it. A second try for the same one finds it again, so that it
    /// can't be paid twice. Other entries that were never played are given back.
    /// </summary>
    public static PendingEventAttempt Wish(PendingEventAttempt wished)
    {
        List<PendingEventAttempt> open = EntryList.All.FindAll(static entry =>
            entry is { ServerTakesPrice: true, State: EntryState.Wished, IsOfThisStart: true }
        );
        PendingEventAttempt? same = open.FindLast(entry => WishOf(entry) == WishOf(wished));
        if (same is not null)
            Log.Warning("[EventAttempt][EntryRefundV2] reusing unresolved begin attempt=" + same.attemptId);
        else
        {
            wished.attemptId = EntryList.NewId;
            wished.useServerEntryRefundV2 = true;
            wished.beginPending = true;
            wished.appVersion = Application.Version;
            wished.clientSessionId = EntryList.ThisStart;
            EntryList.Add(wished);
        }
        foreach (PendingEventAttempt stale in open)
            if (stale != same)
                EntryRefund
                    .Ask(stale.attemptId, EntryRefund.Failure)
                    .Watch("giving back an entry that was never played");
        return same ?? wished;
    }

    /// <summary>Asks the server to take the price, so that the run can begin.</summary>
    public static async Task<V2BeginAttemptResult> Ask(PendingEventAttempt entry)
    {
        if (entry is not { ServerTakesPrice: true, attemptId: { Length: > 0 } id })
            return new(V2BeginDisposition.Rejected, error: "INVALID_PENDING_ATTEMPT");
        // Without a copy, nobody would give back what was paid for an entry that was never played.
        if (!Game.Of<KeyValueStore>().Flush())
            return new(V2BeginDisposition.RetryRequired, error: Payments.DiskRefusal.Code);
        ServerAnswer<RunBeginEventAttemptV2Response> told = await BackendClient.Ask(
            BackendClients.Save.BeginPaidEventEntryAsync(
                new()
                {
                    attemptId = id,
                    mode = entry.mode,
                    level = entry.level,
                    rewardMultiplier = entry.rewardMultiplier,
                    appVersion = entry.appVersion,
                    expectedEntryCostType = entry.expectedEntryCostType,
                    expectedEntryCostAmount = entry.expectedEntryCostAmount,
                    entryViaDailyAdSlot = entry.entryViaDailyAdSlot,
                },
                CancellationToken.None
            )
        );
        if (told.Problem is { } problem)
        {
            if (IsUnavailable(problem))
                return await Cancel(id, null, problem.Message);
            // The price may have been taken all the same.
            string? reason = problem is BackendApiException { HttpStatus: >= 400 and < 500, Code.Length: > 0 } refusal
                ? refusal.Code
                : null;
            return new(V2BeginDisposition.RetryRequired, error: reason ?? problem.Message)
            {
                IsUnanswered = reason is null,
            };
        }
        RunBeginEventAttemptV2Response answer = told.OrFail();
        if (Opens(answer, entry))
        {
            Note(id, answer);
            return new(V2BeginDisposition.Success, answer);
        }
        string error = answer.error.Length > 0 ? answer.error : NoUsableAnswer;
        if (IsUnavailable(error))
            return await Cancel(id, answer, error);
        if (!answer.terminal && (answer.entryAuthorized || answer.charged))
        {
            Note(id, answer);
            EntryRefund.Ask(id, EntryRefund.Failure).Watch("giving back an entry that was paid wrongly");
            return new(V2BeginDisposition.RetryRequired, answer, error);
        }
        EntryList.Forget(id);
        return new(V2BeginDisposition.Rejected, answer, error);
    }

    static (string, int, int, bool, string, int) WishOf(PendingEventAttempt entry) =>
        (
            entry.mode,
            entry.level,
            entry.rewardMultiplier,
            entry.entryViaDailyAdSlot,
            entry.expectedEntryCostType,
            entry.expectedEntryCostAmount
        );

    /// <summary>
    /// Whether the answer opens the entry that was asked for. Either keys were paid, and just as many would be
    /// refunded, or it was today's entry for an advertisement, for which the refund is one key.
    /// </summary>
    static bool Opens(RunBeginEventAttemptV2Response answer, PendingEventAttempt entry) =>
        answer is { ok: true, terminal: false, entryAuthorized: true, keyBalances: not null }
        && !string.IsNullOrWhiteSpace(answer.entryCostType)
        && answer.entryViaDailyAdSlot == entry.entryViaDailyAdSlot
        && answer.refundKeyType == answer.entryCostType
        && (
            answer.entryViaDailyAdSlot
                ? answer is { charged: false, entryCostAmount: 0, refundAmount: 1 }
                : answer is { charged: true, entryCostAmount: >= 1 } && answer.refundAmount == answer.entryCostAmount
        );

    static void Note(string id, RunBeginEventAttemptV2Response answer) => EntryList.Change(id, entry =>
        {
            entry.beginPending = false;
            entry.serverCharged = answer.charged;
            entry.serverEntryAuthorized = answer.charged || answer.entryAuthorized;
            entry.eventRewardMultiplier = Math.Clamp(answer.eventRewardMultiplier, 1, ModeBoost.HighestMultiplier);
            entry.eventRewardBoostId = answer.eventRewardBoostId;
            entry.entryCostType = answer.entryCostType;
            entry.entryCostAmount = Math.Max(0, answer.entryCostAmount);
        });

    /// <summary>
    /// Called when the server can't charge entries at all. The game may charge this one itself only once it is certain
    /// that the server has taken nothing.
    /// </summary>
    static async Task<V2BeginAttemptResult> Cancel(string id, RunBeginEventAttemptV2Response? answer, string error)
    {
        V2RefundAttemptResult refund = await EntryRefund.Ask(id, EntryRefund.Failure);
        if (refund.terminal)
            return new(V2BeginDisposition.DefinitiveUnavailable, answer, error);
        Log.Warning(
            "[EventAttempt][EntryRefundV2] unavailable begin could not be terminally cancelled; V1 fallback "
                + $"blocked attempt={id} beginError={error} settlementError={refund.error}"
        );
        return new(V2BeginDisposition.RetryRequired, answer, refund.error.Length > 0 ? refund.error : error);
    }

    static bool IsUnavailable(string error) => error.AsSpan().ContainsAny(_unavailable);

    static bool IsUnavailable(Exception problem) =>
        problem
            is BackendCallException { HttpStatus: 404 }
                or BackendApiException { HttpStatus: 404 }
                or BackendApiException { IsFeatureDisabledError: true }
        || problem is BackendApiException { Code: "NOT_FOUND" } refusal
            && refusal.RawBody.Contains("function", StringComparison.OrdinalIgnoreCase)
        || IsUnavailable(problem.Message);
}
