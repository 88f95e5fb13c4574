using OutGame.Analytics;

/// <summary>What is told of a way into a stage.</summary>
static class StageEntryReports
{
    public static void TellOpened(StageChoice choice) =>
        RetentionTelemetry.ReportContent(
            RtContent.Campaign,
            RtContentPhase.Opened,
            choice.Chapter?.chapterId,
            dedup: RtDedup.Visit
        );

    public static void TellLocked(
        RtOp? entry,
        string stage,
        CampaignStageRoute route,
        CampaignProgressService.EntryState state
    )
    {
        RetentionTelemetry.ReportLocalBlocked(entry, RtReason.Locked, restriction: "locked");
        RetentionTelemetry.ReportContent(
            RtContent.Campaign,
            RtContentPhase.EntryAttempted,
            stage,
            state.CanEnter ? "unknown"
                : route.stageIndex > state.HighestClearedStageIndex + 1 ? "stage_required"
                : "previous_stage",
            state.HighestClearedStageIndex + 1,
            route.stageIndex
        );
    }
}
