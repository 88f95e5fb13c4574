using Engine;
using OutGame.Backend;

/// <summary>How an entry is given back when its run was lost, or never began.</summary>
public static partial class EventAttemptPendingStore
{
    internal const string Failure = "failure";
    const string Abandoned = "boot_abandoned";

    /// <summary>
    /// Asks the server to give back what it was paid for an entry. The wish is stored first, so that the request is
    /// repeated until there is an answer.
    /// </summary>
    /// <param name="reason">Stands in the server's books.</param>
    public static async Task<V2RefundAttemptResult> TryRefundV2Async(string attemptId, string reason)
    {
        if (Find(attemptId) is not { ServerTakesPrice: true } attempt)
            return new(terminal: true, refunded: false, "NO_PENDING_ATTEMPT");
        Change(attemptId, static entry => entry.refundRequested = true);
        ServerAnswer<RunRefundEventAttemptV2Response> said = await BackendClient.Ask(
            BackendClients.Save.RefundPaidEventEntryAsync(
                new()
                {
                    attemptId = attempt.attemptId,
                    reason = string.IsNullOrWhiteSpace(reason) ? Failure : reason,
                    appVersion = VersionOf(attempt),
                },
                CancellationToken.None
            )
        );
        return said.Problem is { } problem ? TakeRefundProblem(attemptId, problem) : TakeRefund(attempt, said.OrFail());
    }

    static V2RefundAttemptResult TakeRefundProblem(string attemptId, Exception problem)
    {
        if (
            problem is not BackendApiException refusal
            || !(IsTerminalRefundError(refusal.Code) || IsTerminalRefundError(refusal.RawBody))
        )
            return new(terminal: false, refunded: false, problem.Message);
        MarkResolved(attemptId);
        return new(terminal: true, refunded: false, refusal.Code.Length > 0 ? refusal.Code : refusal.Message);
    }

    static V2RefundAttemptResult TakeRefund(PendingEventAttempt attempt, RunRefundEventAttemptV2Response answer)
    {
        string error = answer.error;
        bool isRefunded = answer.ok && IsOneOf(answer.status, "refunded", "alreadyRefunded");
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        purse.ApplyAuthoritativeEventModeAdEntryCount(
            string.IsNullOrEmpty(answer.mode) ? attempt.mode : answer.mode,
            answer.dailyEventModeAdEntryCountAfter
        );
        bool hasEnded =
            answer.terminal
            || IsTerminalRefundError(error)
            || IsOneOf(answer.status, "refunded", "alreadyRefunded", "cancelledBeforeCharge", "notRefundable");
        if (!hasEnded)
            return new(terminal: false, isRefunded, error, answer);
        MarkResolved(attempt.attemptId);
        if (isRefunded && answer is { refundedToWallet: true, keyBalances: { } keys })
            purse.ApplyAuthoritativeEventEntryKeyBalances(keys.goldenKey, keys.dimensionKey, keys.rootKey);
        else if (isRefunded)
            purse.RefreshKeysFromCloudAsync(showLoading: false).Watch("reading the keys");
        return new(terminal: true, isRefunded, error, answer);
    }

    /// <summary>Asks again for refunds of this start of the game.</summary>
    public static async Task RetryDeferredV2RefundsAsync()
    {
        foreach (
            PendingEventAttempt entry in Load()
                .Where(static entry =>
                    entry is { ServerTakesPrice: true, refundRequested: true, cleared: false }
                    && entry.clientSessionId == SessionId
                )
        )
            await TryRefundV2Async(entry.attemptId, Failure);
    }

    /// <summary>
    /// Settles entries of an earlier start of the game: rewards are fetched, and runs in which the game was closed are
    /// given back.
    /// </summary>
    public static async Task RetryAbandonedV2RefundsAsync()
    {
        string waiting = WaitingId;
        List<PendingEventAttempt> abandoned = Load()
            .FindAll(entry =>
                entry is { ServerTakesPrice: true, cleared: false }
                && entry.clientSessionId != SessionId
                && entry.attemptId != waiting
            );
        await RetryClearedClaimsAsync(serverTakesPrice: true);
        foreach (PendingEventAttempt entry in abandoned)
            await TryRefundV2Async(entry.attemptId, Abandoned);
        await RetryClearedClaimsAsync(serverTakesPrice: false);
    }

    /// <summary>The entry of a run that can still go on; empty for none.</summary>
    static string WaitingId =>
        SaveLoadDataManager.Instance.Continues.Waiting?.activeRun.progress.currentEventAttemptId ?? "";

    static bool IsTerminalRefundError(string text) =>
        ContainsAny(text, "ALREADY_REFUND", "ALREADY_CLAIM", "NOT_CHARGED", "NO_CHARGE", "CANCELLED");

    static bool IsOneOf(string status, params ReadOnlySpan<string> known)
    {
        foreach (string one in known)
            if (string.Equals(status, one, StringComparison.OrdinalIgnoreCase))
                return true;
        return false;
    }
}
