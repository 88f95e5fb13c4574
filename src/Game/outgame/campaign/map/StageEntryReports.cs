/*
 * Passes campaign map events on to RetentionTelemetry; whether a stage is locked is not worked out
 * here but read from the entry state that the caller hands in.
 */
using OutGame.Analytics;

/// <summary>Tells the telemetry when the map opens, and when the player tries a locked stage.</summary>
static class StageEntryReports
{
    /// <summary>
    /// Without a chosen chapter the id sent is "", which StageChoice.At puts into the route.
    /// </summary>
    public static void TellOpened(StageChoice choice) =>
        RetentionTelemetry.ReportContent(
            RtContent.Campaign,
            RtContentPhase.Opened,
            choice.Chosen.Route.chapterId,
            dedup: RtDedup.Visit
        );

    public static void TellLocked(
        RtOp? entry,
        string stage,
        CampaignStageRoute route,
        CampaignProgressService.EntryState state
    )
    {
        RetentionTelemetry.ReportLocalBlocked(entry, RtReason.Locked, restriction: RtRestriction.Locked);
        // With highest cleared index 2, a locked stage 5 gives StageRequired because 5 > 3, while
        // a locked stage 3 gives PreviousStage.
        RetentionTelemetry.ReportContent(
            RtContent.Campaign,
            RtContentPhase.EntryAttempted,
            stage,
            state.CanEnter ? RtLockReason.Unknown
                : route.stageIndex > state.HighestClearedStageIndex + 1 ? RtLockReason.StageRequired
                : RtLockReason.PreviousStage,
            state.HighestClearedStageIndex + 1,
            route.stageIndex
        );
    }
}
