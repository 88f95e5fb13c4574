/// <summary>Suggests the stage of the next run.</summary>
static class NextStage
{
    /// <summary>The stage that was entered last, perhaps in the run in progress. Null before the first.</summary>
    public static CampaignStageRoute? LastEntered =>
        RunRoute.Now ?? SaveLoadDataManager.Instance.Local.lastEnteredCampaignRoute;

    /// <summary>The stage that the camp names: the next one on the map, or else at the gate.</summary>
    public static CampaignStage InCamp => OnMap ?? CampaignStage.AtGate(GateChoice.Next);

    /// <summary>Null until the player chooses his stages on the map.</summary>
    public static CampaignStage? OnMap =>
        CampaignProgressService.IsStageSelectionUnlocked()
        && SaveLoadDataManager.Instance.CurrentGameMode == GameModeType.Normal
        && Of(StageManager.Instance.CampaignCatalog) is { } route
        && CampaignStage.Find(route) is { Setting: not null } next
            ? next
            : null;

    /// <summary>The next stage on the map, also for a player who doesn't have it yet.</summary>
    public static CampaignStageRoute? Of(CampaignCatalogData catalog) => WhereHeWas(catalog) ?? InLatest(catalog);

    /// <summary>
    /// The stage after the last cleared one, in the chapter that was entered last, and on its difficulty. Null if there
    /// is no such chapter.
    /// </summary>
    public static CampaignStageRoute? WhereHeWas(CampaignCatalogData catalog) =>
        CampaignProgressService.HasAuthoritativeProgress
        && LastEntered is { IsValid: true } last
        && catalog.GetChapter(last.chapterId) is { } chapter
            ? After(chapter, prefersHard: last.difficulty == CampaignDifficulty.Hard)
            : null;

    /// <summary>The stage after the last cleared one, in the latest chapter where he has cleared any.</summary>
    public static CampaignStageRoute? InLatest(CampaignCatalogData catalog) =>
        CampaignProgressService.HasAuthoritativeProgress && LatestPlayed(catalog) is { } chapter
            ? After(chapter, prefersHard: false)
            : null;

    /// <summary>The latest chapter in which a stage was cleared; without any, the first one that is open.</summary>
    public static CampaignChapterDefinition? LatestPlayed(CampaignCatalogData catalog)
    {
        ClearedStages cleared = ClearedStages.Now;
        return catalog.chapters.FindLast(chapter => HighestOf(chapter) >= 0)
            ?? catalog.chapters.Find(chapter => HighestOf(chapter) is not null);

        int? HighestOf(CampaignChapterDefinition chapter) =>
            cleared.HighestOf(chapter.chapterId, CampaignDifficulty.Normal);
    }

    /// <summary>
    /// The first stage of the chapter that isn't cleared. Hard stages follow when all normal ones are cleared, or when
    /// the player prefers them. When everything is cleared, it is the last stage.
    /// </summary>
    static CampaignStageRoute? After(CampaignChapterDefinition chapter, bool prefersHard)
    {
        ClearedStages cleared = ClearedStages.Now;
        int stages = chapter.GetStageCount(CampaignDifficulty.Normal),
            hardStages = chapter.GetStageCount(CampaignDifficulty.Hard);
        if (stages == 0 || cleared.HighestOf(chapter.chapterId, CampaignDifficulty.Normal) is not { } highest)
            return null;
        if (
            (prefersHard || highest >= stages - 1)
            && hardStages > 0
            && cleared.HighestOf(chapter.chapterId, CampaignDifficulty.Hard) is { } highestHard
        )
            return new()
            {
                chapterId = chapter.chapterId,
                difficulty = CampaignDifficulty.Hard,
                stageIndex = Math.Min(highestHard + 1, hardStages - 1),
            };
        return new() { chapterId = chapter.chapterId, stageIndex = Math.Min(highest + 1, stages - 1) };
    }
}
