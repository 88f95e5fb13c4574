using System.Buffers;
using Engine;
using OutGame.Backend;
using static EventAttemptPendingStore;

/// <summary>Gives back what the server was paid for an entry, when its run was lost or never began.</summary>
static class EntryRefund
{
    public const string Failure = "failure";

    /// <summary>What a server says that has nothing to give back, now or later.</summary>
    static readonly SearchValues<string> _final = SearchValues.Create(
        ["ALREADY_REFUND", "ALREADY_CLAIM", "NOT_CHARGED", "NO_CHARGE", "CANCELLED"],
        StringComparison.OrdinalIgnoreCase
    );

    /// <summary>
    /// Asks the server to give back what it was paid for an entry. The wish is stored first, so that the request is
    /// repeated until there is an answer.
    /// </summary>
    /// <param name="reason">Stands in the server's books.</param>
    public static async Task<V2RefundAttemptResult> Ask(string id, string reason)
    {
        if (EntryList.Find(id) is not { ServerTakesPrice: true } entry)
            return new(terminal: true, refunded: false, "NO_PENDING_ATTEMPT");
        EntryList.Change(id, static entry => entry.refundRequested = true);
        ServerAnswer<RunRefundEventAttemptV2Response> told = await BackendClient.Ask(
            BackendClients.Save.RefundPaidEventEntryAsync(
                new()
                {
                    attemptId = id,
                    reason = string.IsNullOrWhiteSpace(reason) ? Failure : reason,
                    appVersion = entry.appVersion,
                },
                CancellationToken.None
            )
        );
        V2RefundAttemptResult result = told.Problem is { } problem
            ? TakeProblem(id, problem)
            : Take(entry, told.OrFail(), told.Asked);
        if (!result.terminal)
            RewardSettlement.RecoverLater(RewardSettlement.Domain.Owed);
        return result;
    }

    static V2RefundAttemptResult TakeProblem(string id, Exception problem)
    {
        if (problem is not BackendApiException refusal || !(IsFinal(refusal.Code) || IsFinal(refusal.RawBody)))
            return new(terminal: false, refunded: false, problem.Message);
        EntryList.Forget(id);
        return new(terminal: true, refunded: false, refusal.Code.Length > 0 ? refusal.Code : refusal.Message);
    }

    static V2RefundAttemptResult Take(
        PendingEventAttempt entry,
        RunRefundEventAttemptV2Response answer,
        ReadTicket asked
    )
    {
        Enum.TryParse(answer.status, ignoreCase: true, out Status status);
        bool isRefunded = answer.ok && status is Status.Refunded or Status.AlreadyRefunded;
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        purse.ApplyAuthoritativeEventModeAdEntryCount(
            string.IsNullOrEmpty(answer.mode) ? entry.mode : answer.mode,
            answer.dailyEventModeAdEntryCountAfter
        );
        if (!answer.terminal && status == Status.Unsettled && !IsFinal(answer.error))
            return new(terminal: false, isRefunded, answer.error, answer);
        EntryList.Forget(entry.attemptId);
        if (isRefunded && answer is { refundedToWallet: true, keyBalances: { } keys })
            purse.ApplyAuthoritativeEventEntryKeyBalances(keys.goldenKey, keys.dimensionKey, keys.rootKey, asked);
        else if (isRefunded)
            purse.RefreshKeysFromCloudAsync(showLoading: false).Watch("reading the keys");
        return new(terminal: true, isRefunded, answer.error, answer);
    }

    static bool IsFinal(string error) => error.AsSpan().ContainsAny(_final);

    /// <summary>What the server says has become of the price. It uses these names.</summary>
    enum Status
    {
        Unsettled,
        Refunded,
        AlreadyRefunded,
        CancelledBeforeCharge,
        NotRefundable,
    }
}
