/*
 * Turns the two stages of buying a level into telemetry: TellBlocked reads the manager's current
 * state to explain a purchase that can't be made, and TellOutcome records how an attempt ended.
 * The isBlocked flag keeps a blocked attempt from being reported as rejected too.
 */
using OutGame.Analytics;

/// <summary>Reports to the telemetry what became of a purchase.</summary>
static class AstraReports
{
    /// <summary>Reports why a level can't be bought. False, without a report, if it can.</summary>
    public static bool TellBlocked(RtOp? op, AstraStatType stat)
    {
        AstraManager astra = AstraManager.Instance;
        if (astra.CanAffordUpgrade(stat))
            return false;
        // Rising is allowed but not affordable here, so seeds are what is missing; only otherwise
        // do the level caps tell MaxLevel from Locked.
        if (astra.CanLevelUp(stat))
            RetentionTelemetry.ReportShortage(op, AstraManager.PriceOf(astra.GetUpgradeCost(stat)));
        else if (astra.GetLevel(stat) >= AstraManager.MaxStatLevel || astra.TotalLevel >= AstraManager.MaxTotalLevel)
            RetentionTelemetry.ReportLocalBlocked(op, RtReason.MaxLevel, restriction: RtRestriction.MaxLevel);
        else
            RetentionTelemetry.ReportLocalBlocked(op, RtReason.Locked, restriction: RtRestriction.Locked);
        return true;
    }

    public static void TellOutcome(RtOp? op, bool isBought, bool isBlocked)
    {
        if (isBought)
        {
            RetentionTelemetry.ReportAction(op, RtActionPhase.LocalApplied, "applied", null, RtAuthority.LocalPending);
            RetentionTelemetry.OnGrowthChanged();
            return;
        }
        // Runs for blocked attempts as well; only the report below is left out for them.
        RetentionTelemetry.TakePendingAstraOp();
        if (!isBlocked)
            RetentionTelemetry.ReportAction(
                op,
                RtActionPhase.Rejected,
                "fail",
                RtReason.Unknown,
                RtAuthority.ClientObserved
            );
    }
}
