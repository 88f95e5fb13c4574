/*
 * Turns one cleared stage into one to three events: the general progress, the stage's own event if
 * the catalog has one, and the end of the chapter if this was its last stage. The first two carry
 * the same parameters.
 */
namespace OutGame.Analytics;

/// <summary>Tells how far players come.</summary>
public static class StageProgressTelemetry
{
    /// <summary>A stage was cleared for the first time.</summary>
    /// <param name="stageCount">The number of stages in its chapter and difficulty.</param>
    public static void Report(CampaignStageRoute stage, int stageCount, long playSeconds)
    {
        AnalyticsEventManager analytics = AnalyticsEventManager.Instance;
        var identity = new AnalyticsStageIdentity(stage.chapterId, stage.difficulty.ToString(), stage.stageIndex);
        AnalyticsParam[] parameters =
        [
            .. identity.ToParameters(),
            AnalyticsParam.Of("cumulative_play_time_sec", playSeconds),
        ];
        analytics.LogMirroredEvent(AnalyticsEvent.StageProgress, parameters);
        // The catalog's counts are fixed, so the real count limits them: with 20 stages in a
        // chapter, index 20 gets no event of its own.
        if (
            stage.stageIndex < stageCount
            && AnalyticsStageEventCatalog.TryResolve(
                identity.ChapterId,
                identity.Difficulty,
                identity.StageIndex,
                out AnalyticsStageEventDefinition milestone
            )
        )
            analytics.LogMirroredEvent(milestone.EventName, parameters);
        // Indexes begin at 0, so of 25 stages index 24 is the last. This holds for all
        // difficulties.
        if (stage.stageIndex == stageCount - 1)
            analytics.LogMirroredEvent(
                AnalyticsEvent.ChapterComplete,
                [
                    AnalyticsParam.Of("chapter_id", identity.ChapterId),
                    AnalyticsParam.Of("difficulty", identity.Difficulty),
                ]
            );
    }
}
