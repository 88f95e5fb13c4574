/*
 * Reports one attempt to enter a mode against a single telemetry operation, which the constructor
 * opens before anything is checked or paid. ModeEntryFlow makes a report for each call of Enter
 * and then tells it how far the attempt came. Busy, Locked, TooDear and Refused report attempts
 * that end unpaid. Paid leaves the operation pending, and GivenBack rejects it if the run then
 * can't begin.
 */
using OutGame.Analytics;
using OutGame.Backend;

/// <summary>Reports to the telemetry how an attempt to enter a special mode went.</summary>
sealed class ModeEntryReport
{
    readonly ModeEntryWish _wish;
    readonly RtOp? _op;

    public ModeEntryReport(ModeEntryWish wish)
    {
        _wish = wish;
        // Target reads _wish, so the wish has to be stored first.
        _op = RetentionTelemetry.BeginAction(
            wish.Mode == GameModeType.Classic ? RtAction.ChallengeEnter : RtAction.KeyContentEnter,
            Target
        );
    }

    string Target => $"{_wish.Mode}".ToLowerInvariant();

    public void Busy() => RetentionTelemetry.ReportLocalBlocked(_op, RtReason.Busy);

    public void Locked()
    {
        RetentionTelemetry.ReportLocalBlocked(_op, RtReason.Locked, restriction: RtRestriction.Locked);
        // With 12 needed and 9 cleared, the reason is StageRequired. With 5 needed and 9 cleared
        // it is Unknown, as something other than the stage keeps the player out.
        int needed = _wish.Entry.unlockRequireStage,
            cleared = ModeUnlocks.Cleared;
        RetentionTelemetry.ReportContent(
            RetentionTelemetry.MapModeToContent(_wish.Mode),
            RtContentPhase.EntryAttempted,
            Target,
            needed > cleared ? RtLockReason.StageRequired : RtLockReason.Unknown,
            needed > 0 ? needed : null,
            cleared
        );
    }

    public void TooDear(CustomPrice price)
    {
        (string what, int amount) = price.Asked;
        RetentionTelemetry.ReportLocalBlocked(
            _op,
            RtReason.Insufficient,
            what,
            amount,
            RetentionTelemetry.ReadWalletAmount(what)
        );
    }

    public void Refused(string error)
    {
        // The limit is looked for first: ERR_LIMIT_REACHED, from a free entry that couldn't be
        // used, ends here as a local block, while other errors count as rejections by the server.
        if (error.Contains("LIMIT", StringComparison.OrdinalIgnoreCase))
            RetentionTelemetry.ReportLocalBlocked(_op, RtReason.DailyLimit, restriction: RtRestriction.DailyLimit);
        else if (Refusals.IsShortage(error))
            RetentionTelemetry.ReportServerRejected(
                _op,
                RtReason.Insufficient,
                EventModeData.GetFirebaseKeyTypeForMode(_wish.Mode),
                amountsAuthority: RtAuthority.ClientObserved
            );
        else
            RetentionTelemetry.ReportServerRejected(
                _op,
                RtReason.ServerRejected,
                amountsAuthority: RtAuthority.ClientObserved
            );
    }

    /// <summary>The entry stays pending until the run has begun.</summary>
    public void Paid()
    {
        RetentionTelemetry.ReportAction(
            _op,
            RtActionPhase.Pending,
            "cost_ok",
            reason: null,
            _wish.Price is KeyPrice ? RtAuthority.ServerSnapshot : RtAuthority.ClientObserved
        );
        RetentionTelemetry.SetPendingEntryOp(_op);
    }

    public void GivenBack()
    {
        // Takes back only what Paid has set, so the pending operation of another entry stays.
        if (RetentionTelemetry.PeekPendingEntryOp() == _op)
            RetentionTelemetry.TakePendingEntryOp();
        RetentionTelemetry.ReportAction(
            _op,
            RtActionPhase.Rejected,
            "fail",
            RtReason.Unknown,
            RtAuthority.ClientObserved
        );
    }
}
