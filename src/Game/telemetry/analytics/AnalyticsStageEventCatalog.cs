/*
 * Gives single stages of the normal difficulty an event name of their own. StagesOf builds 50
 * entries for the first chapter and 25 for the second, and TryResolve searches that one list for
 * the same chapter and index. StageProgressTelemetry.Report asks it when a stage was cleared.
 */
namespace OutGame.Analytics;

/// <param name="StageIndex">The first one is 0.</param>
public readonly record struct AnalyticsStageEventDefinition(
    string ChapterId,
    int ChapterNumber,
    int StageIndex,
    string EventName
);

/// <summary>The stages whose first clearing is an event of its own.</summary>
public static class AnalyticsStageEventCatalog
{
    public const string NormalDifficulty = "normal";

    public static IReadOnlyList<AnalyticsStageEventDefinition> Definitions { get; } =
    [.. StagesOf(CampaignProgressService.Chapter1Id, 1, 50), .. StagesOf(CampaignProgressService.Chapter2Id, 2, 25)];

    public static bool TryResolve(
        string chapterId,
        string difficulty,
        int stageIndex,
        out AnalyticsStageEventDefinition definition
    )
    {
        // Whoever gets false is left with this empty definition, so the result must be checked
        // before the name is used.
        definition = new("", 0, 0, "");
        if (!string.Equals(difficulty.Trim(), NormalDifficulty, StringComparison.OrdinalIgnoreCase))
            return false;
        string chapter = chapterId.Trim();
        foreach (AnalyticsStageEventDefinition stage in Definitions)
            if (stage.StageIndex == stageIndex && stage.ChapterId == chapter)
            {
                definition = stage;
                return true;
            }
        return false;
    }

    /// <summary>
    /// Indexes begin at 0 but names at 1: index 0 of chapter 1 becomes chapter1_stage1, index 49
    /// chapter1_stage50.
    /// </summary>
    static IEnumerable<AnalyticsStageEventDefinition> StagesOf(string chapterId, int chapter, int count) =>
        Enumerable
            .Range(0, count)
            .Select(stage => new AnalyticsStageEventDefinition(
                chapterId,
                chapter,
                stage,
                $"chapter{chapter}_stage{stage + 1}"
            ));
}
