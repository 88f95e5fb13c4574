using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>The chapter of a classic run: the old one, or one with segments of its own.</summary>
public static class ChallengeChapterRuntime
{
    public const string LegacyChapterId = "classic_001";
    public const int DefaultSegmentCount = ChallengeRules.Stages;

    internal const int MaxChapterIdLength = 64;

    public static bool IsAdditionalChapterActive =>
        IsAdditionalChapter(SaveLoadDataManager.Instance.Progress.classicRun);

    /// <summary>
    /// Such an id has only lower-case letters, digits, _ and -, and begins with a letter or a digit. The id of the old
    /// chapter isn't one of them.
    /// </summary>
    public static bool IsAdditionalChapterId([NotNullWhen(true)] string? chapterId)
    {
        string id = chapterId?.Trim() ?? "";
        if (id.Length is 0 or > MaxChapterIdLength || id == LegacyChapterId || id[0] is '_' or '-')
            return false;
        foreach (char letter in id)
            if (letter is not (>= 'a' and <= 'z' or >= '0' and <= '9' or '_' or '-'))
                return false;
        return true;
    }

    public static bool IsAdditionalChapter([NotNullWhen(true)] ClassicRunState? state) =>
        IsAdditionalChapterId(state?.chapterId);

    public static string GetEffectiveChapterId(ClassicRunState? state) =>
        IsAdditionalChapter(state) ? state.chapterId.Trim() : LegacyChapterId;

    public static int GetSegmentCount(ClassicRunState? state) =>
        state?.selectedStages is { Count: > 0 } stages ? stages.Count : DefaultSegmentCount;

    /// <summary>Every segment is played over ten floors, whatever its definition says.</summary>
    public static int GetTotalFloors(ClassicRunState? state) => GetSegmentCount(state) * ChallengeRules.FloorsOfStage;

    public static bool MatchesPopupChapter(ClassicRunState? state, ChallengeChapterDefinition? definition) =>
        GetEffectiveChapterId(state) == (definition?.chapterId ?? LegacyChapterId);

    /// <summary>
    /// Draws a stage for each segment that leaves a choice. The run keeps the result, so it is drawn only once.
    /// </summary>
    public static List<StageType> BuildStages(ChallengeChapterDefinition? definition, int selectionSeed)
    {
        List<StageType> stages = [];
        var random = new SeededChance(selectionSeed == 0 ? 1 : selectionSeed);
        foreach (ChallengeChapterSegmentDefinition segment in definition?.segments ?? [])
        {
            if (segment.stageType == StageType.None)
                continue;
            List<StageType> candidates =
            [
                .. segment
                    .alternativeStageTypes.Where(stage => stage != StageType.None)
                    .Prepend(segment.stageType)
                    .Distinct(),
            ];
            stages.Add(candidates.Count == 1 ? candidates[0] : random.Pick(candidates));
        }
        return stages;
    }
}
