using OutGame.Analytics;

/// <summary>Reports to the statistics how a draw from a board of prizes went.</summary>
static class PrizeDrawReports
{
    public static void TellAnswer(RtWait? wait, DimensionSummonDrawResultDto? result)
    {
        bool hasWon = PrizeDraw.HasWon(result);
        RetentionTelemetry.EndWait(
            wait,
            hasWon ? RtWaitResult.Success : RtWaitResult.Fail,
            hasWon ? null
                : result is null ? RtReason.NetworkError
                : RetentionTelemetry.NormalizeErrorCode(result.Error)
        );
    }

    public static void TellWon(RtOp? op) =>
        RetentionTelemetry.ReportAction(op, RtActionPhase.Confirmed, "ok", null, RtAuthority.ServerSnapshot);

    /// <param name="wasAnswered">True when the server has refused, false when it could not be reached.</param>
    public static void TellFailed(RtOp? op, bool wasAnswered)
    {
        if (wasAnswered)
            RetentionTelemetry.ReportServerRejected(
                op,
                RtReason.ServerRejected,
                amountsAuthority: RtAuthority.ClientObserved
            );
        else
            RetentionTelemetry.ReportAction(
                op,
                RtActionPhase.Rejected,
                "fail",
                RtReason.NetworkError,
                RtAuthority.ClientObserved
            );
    }

    /// <param name="isCounted">The server has said how many there are.</param>
    public static void TellShortage(RtOp? op, ItemIDType currency, int cost, int stones, bool isCounted) =>
        RetentionTelemetry.ReportServerRejected(
            op,
            RtReason.Insufficient,
            $"{currency}",
            cost,
            stones,
            isCounted ? RtAuthority.ServerSnapshot : RtAuthority.ClientObserved
        );
}
