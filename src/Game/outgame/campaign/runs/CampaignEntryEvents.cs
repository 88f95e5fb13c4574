/*
 * Ties the telemetry of one attempt to enter a stage to a single operation, which is taken up or
 * begun as soon as the object is created. BeginWait must come before EndWait, which closes the
 * stored wait and then reports how the attempt went. TellHunger needs no wait, as it reports a
 * block found on the client.
 */
using OutGame.Analytics;

/// <summary>
/// Reports to the telemetry how a player enters a stage of the campaign: how long that took, and what stopped him.
/// </summary>
sealed class CampaignEntryEvents(CampaignStageRoute route, int price)
{
    /// <summary>
    /// Begins a new action only if no entry is pending, so one attempt isn't counted as two.
    /// </summary>
    readonly RtOp? _entry = RetentionTelemetry.PeekPendingEntryOp()
        ?? RetentionTelemetry.BeginAction(
            RtAction.CampaignEnter,
            new AnalyticsStageIdentity(route.chapterId, $"{route.difficulty}", route.stageIndex).StageKey
        );
    RtWait? _wait;

    static long? Satiety => RetentionTelemetry.ReadWalletAmount("Satiety");

    public void TellHunger() =>
        RetentionTelemetry.ReportLocalBlocked(
            _entry,
            RtReason.Insufficient,
            "Satiety",
            price,
            Satiety,
            RetentionTelemetry.ReadSatietyNextRegenAtMs()
        );

    public void BeginWait() =>
        _wait = RetentionTelemetry.BeginWait(RtAction.CampaignEnter, RtSurface.Camp, _entry?.OpId, retryNo: 0);

    /// <param name="answer">Null without an answer.</param>
    /// <param name="isAway">The server can't be reached, and the run begins all the same.</param>
    public void EndWait(CampaignStartRunResponse? answer, bool isAway)
    {
        // A refusal and a missing answer both end the wait as failed, even when the run begins
        // offline.
        bool isOpen = answer is { ok: true };
        RetentionTelemetry.EndWait(
            _wait,
            isOpen ? RtWaitResult.Success : RtWaitResult.Fail,
            isOpen ? null
                : answer is null ? AnalyticsErrorReason.NetworkError
                : RetentionTelemetry.NormalizeErrorCode(answer.error)
        );
        // Without an answer but with isAway, no action is reported, because the entry wasn't
        // rejected.
        if (isOpen)
            RetentionTelemetry.ReportAction(
                _entry,
                RtActionPhase.Pending,
                "entry_ok",
                null,
                RtAuthority.ServerSnapshot
            );
        else if (answer is not null)
            TellRefusal(answer.error);
        else if (!isAway)
            RetentionTelemetry.ReportAction(
                _entry,
                RtActionPhase.Rejected,
                "fail",
                RtReason.NetworkError,
                RtAuthority.ClientObserved
            );
        // Keeps the operation pending only when the run begins, so PeekPendingEntryOp can find it
        // later.
        if (isOpen || isAway)
            RetentionTelemetry.SetPendingEntryOp(_entry);
    }

    void TellRefusal(string? error)
    {
        // Only this refusal carries amounts; they are the client's own, hence ClientObserved.
        if (error == "ERR_NOT_ENOUGH_SATIETY")
            RetentionTelemetry.ReportServerRejected(
                _entry,
                RtReason.Insufficient,
                "Satiety",
                price,
                Satiety,
                RtAuthority.ClientObserved
            );
        else
            RetentionTelemetry.ReportServerRejected(
                _entry,
                RtReason.ServerRejected,
                amountsAuthority: RtAuthority.ClientObserved
            );
    }
}
