/// <summary>Which stages are cleared, and the stars that they have. Hard stages have none.</summary>
public static partial class CampaignProgressService
{
    public static int GetMaxStars(CampaignStageRoute? route)
    {
        if (route is not { IsValid: true, difficulty: CampaignDifficulty.Normal })
            return 0;
        int cleared = IsStageCleared(route) ? 1 : 0;
        return Find(Progress, route) is { } state ? Math.Max(cleared, Math.Min(MostStars, state.maxStars)) : cleared;
    }

    public static bool IsStageCleared(CampaignStageRoute route)
    {
        if (route is not { IsValid: true })
            return false;
        if (
            TryGetTrack(route.chapterId, route.difficulty, out CampaignTrackProgress? track)
            && track.highestClearedStageIndex >= route.stageIndex
        )
            return true;
        // Clears from before there were chapters, which the server has imported.
        return IsFirstNormal(route.chapterId, route.difficulty)
            && Progress.legacyImportedNormalOneStarThroughStageIndex >= route.stageIndex;
    }

    /// <summary>One bit for each of <see cref="GetObjectiveDefinitions"/>, in the same order.</summary>
    public static int GetCompletedObjectiveMask(CampaignStageRoute route)
    {
        if (route is not { IsValid: true, difficulty: CampaignDifficulty.Normal })
            return 0;
        if (Find(Progress, route) is { } state)
            return Math.Max(0, state.completedObjectiveMask);
        // Only the clear itself is known, which is the first objective.
        return GetMaxStars(route) > 0 ? 1 : 0;
    }

    /// <param name="catalog">Left out, the game's own.</param>
    public static int GetTotalNormalStars(CampaignCatalogData? catalog = null)
    {
        catalog ??= CampaignCatalogData.LoadDefault();
        return catalog.chapters.Sum(chapter =>
            StarsOf(chapter.chapterId, chapter.GetStageCount(CampaignDifficulty.Normal))
        );

        static int StarsOf(string chapterId, int stages) =>
            Enumerable.Range(0, stages).Sum(stage => GetMaxStars(new() { chapterId = chapterId, stageIndex = stage }));
    }

    /// <summary>What a stage gives its stars for, as the server counts them.</summary>
    public static IReadOnlyList<CampaignStageObjectiveDefinition> GetObjectiveDefinitions(
        CampaignChapterDefinition? chapter,
        CampaignDifficulty difficulty,
        int stageIndex
    )
    {
        if (chapter is null || difficulty == CampaignDifficulty.Hard)
            return [];
        IReadOnlyList<CampaignStageObjectiveDefinition> told = Answers.ObjectivesOf(
            chapter.chapterId,
            difficulty,
            stageIndex
        );
        return told.Count > 0 ? told : chapter.GetObjectives(difficulty, stageIndex);
    }
}
