using Engine;

namespace OutGame.Analytics;

/// <summary>Tells how far players come. Nobody collects it yet, so it is only logged.</summary>
public static class StageProgressTelemetry
{
    /// <summary>A stage was cleared for the first time.</summary>
    /// <param name="stageCount">Of its chapter, in that difficulty.</param>
    public static void Report(CampaignStageRoute stage, int stageCount, long playSeconds)
    {
        string difficulty = stage.difficulty.ToString().ToLowerInvariant(), place = $"chapter_id={stage.chapterId} difficulty={difficulty}";
        string values = $"{place} stage_index={stage.stageIndex} stage_key={stage.chapterId}:{difficulty}:{stage.stageIndex} cumulative_play_time_sec={playSeconds}";
        Log.Info($"[analytics] stage_progress {values}");
        if (stage.difficulty == CampaignDifficulty.Normal && NumberOf(stage.chapterId) is { } chapter && stage.stageIndex < stageCount) Log.Info($"[analytics] chapter{chapter}_stage{stage.stageIndex + 1} {values}");
        if (stage.stageIndex == stageCount - 1) Log.Info($"[analytics] chapter_complete {place}");
    }

    /// <summary>Null for a chapter whose stages have no events of their own.</summary>
    static int? NumberOf(string chapterId) => chapterId switch { "main_001" => 1, "main_002" => 2, _ => null };
}
