using Campaign = CampaignProgressService;

/// <summary>
/// The stage that the map shows, and the stages to which its arrows lead. The hard stages of a chapter follow its last
/// normal one.
/// </summary>
public sealed class StageChoice
{
    /// <summary>
    /// The index of the last cleared stage when the map last showed the chapter, with -1 for none. Null before the map
    /// was ever shown.
    /// </summary>
    int? _rememberedCleared;

    /// <summary>The game's own, unless another one was given.</summary>
    public CampaignCatalogData Catalog
    {
        get => field ??= CampaignCatalogData.LoadDefault();
        set;
    }
    public CampaignChapterDefinition? Chapter { get; private set; }

    /// <summary>Counted from 0, in the order of the catalog.</summary>
    public int ChapterIndex { get; private set; }
    public CampaignDifficulty Difficulty { get; private set; }
    public int Stage { get; private set; }

    public CampaignStage Chosen => At(Difficulty, Stage);

    /// <summary>A stage of the chosen chapter.</summary>
    public CampaignStage At(CampaignDifficulty difficulty, int stage)
    {
        StageSetting? setting = null;
        Chapter?.TryGetStageSetting(difficulty, stage, out setting);
        return new(
            Chapter,
            new()
            {
                chapterId = Chapter?.chapterId ?? "",
                difficulty = difficulty,
                stageIndex = stage,
            },
            setting
        );
    }

    /// <summary>
    /// Chooses the chapter that was entered last; else the one that the map showed last; else the latest one in which a
    /// stage was cleared. False when no chapter is open.
    /// </summary>
    public bool Begin() => TryTakeEntered() || TryTakeRemembered() || TryTakePlayed();

    /// <summary>Remembers how far the chapter is cleared, for the next opening of the map.</summary>
    public void Remember()
    {
        if (HighestCleared(Chapter, Difficulty) is { } cleared)
            _rememberedCleared = cleared;
    }

    /// <summary>False while that chapter isn't open. Then the choice stays.</summary>
    public bool TrySelect(string chapterId) =>
        Catalog.GetChapter(chapterId) is { } chapter
        && HighestCleared(chapter, CampaignDifficulty.Normal) is not null
        && TryTake(chapter);

    public bool TrySelect(CampaignDifficulty difficulty)
    {
        if (Chapter is null || HighestCleared(Chapter, difficulty) is not { } cleared)
            return false;
        Difficulty = difficulty;
        Stage = Following(cleared, Chapter.GetStageCount(difficulty));
        return true;
    }

    public bool TrySelect(CampaignDifficulty difficulty, int stage)
    {
        if (!Campaign.GetEntryState(At(difficulty, stage).Route).CanEnter)
            return false;
        Difficulty = difficulty;
        Stage = stage;
        return true;
    }

    /// <param name="way">-1 or 1.</param>
    public bool CanStep(int way) => Neighbour(way) is not null;

    public bool Step(int way)
    {
        if (Neighbour(way) is not { } next)
            return false;
        (Difficulty, Stage) = next;
        return true;
    }

    /// <inheritdoc cref="CanStep"/>
    public bool CanTurn(int way) => OpenChapter(way) is not null;

    public bool Turn(int way) => TryTake(OpenChapter(way));

    /// <summary>Whether a chapter lies on that side, open or not.</summary>
    public bool HasChapter(int way) => ChapterIndex + way >= 0 && ChapterIndex + way < Catalog.chapters.Count;

    /// <summary>
    /// The stage that opens the next one, as long as that is locked; null at the end of the chapter.
    /// </summary>
    public CampaignStage? NeededToStep
    {
        get
        {
            if (Chapter is null || CanStep(1))
                return null;
            bool isLast = Stage + 1 >= Chapter.GetStageCount(Difficulty),
                hasHard = Chapter.GetStageCount(CampaignDifficulty.Hard) > 0;
            return isLast && (Difficulty == CampaignDifficulty.Hard || !hasHard) ? null : Chosen;
        }
    }

    /// <summary>The stage that opens the next chapter, as long as that is locked; null behind the last one.</summary>
    public CampaignStage? NeededToTurn =>
        !CanTurn(1) && HasChapter(1) && Chapter is not null
            ? At(CampaignDifficulty.Normal, Chapter.GetStageCount(CampaignDifficulty.Normal) - 1)
            : null;

    /// <summary>Counts all cleared stages, and the next one.</summary>
    public int CountOpen(CampaignDifficulty difficulty) =>
        Chapter is not null && HighestCleared(Chapter, difficulty) is { } cleared
            ? Math.Min(cleared + 2, Chapter.GetStageCount(difficulty))
            : 0;

    /// <summary>Null when the arrow on that side leads nowhere.</summary>
    (CampaignDifficulty, int)? Neighbour(int way)
    {
        if (Chapter is null)
            return null;
        bool isOpen = way < 0 ? Stage > 0 : Stage + 1 < CountOpen(Difficulty);
        if (isOpen)
            return (Difficulty, Stage + way);
        int lastNormal = Chapter.GetStageCount(CampaignDifficulty.Normal) - 1;
        bool isHard = Difficulty == CampaignDifficulty.Hard;
        if (way < 0 && isHard && lastNormal >= 0)
            return (CampaignDifficulty.Normal, lastNormal);
        if (way > 0 && !isHard && Stage == lastNormal && CountOpen(CampaignDifficulty.Hard) > 0)
            return (CampaignDifficulty.Hard, 0);
        return null;
    }

    CampaignChapterDefinition? OpenChapter(int way)
    {
        for (int i = ChapterIndex + way; i >= 0 && i < Catalog.chapters.Count; i += way)
            if (HighestCleared(Catalog.chapters[i], CampaignDifficulty.Normal) is not null)
                return Catalog.chapters[i];
        return null;
    }

    bool TryTakeEntered() =>
        NextStage.LastEntered is { IsValid: true } last
        && TryTake(
            Catalog.chapters.Find(chapter =>
                chapter.chapterId == last.chapterId && HighestCleared(chapter, CampaignDifficulty.Normal) is not null
            )
        );

    /// <summary>
    /// Keeps the stage that was shown last, unless it was cleared since then: the next one takes its place.
    /// </summary>
    bool TryTakeRemembered()
    {
        if (_rememberedCleared is not { } before || Catalog.GetChapter(Chapter?.chapterId) is not { } chapter)
            return false;
        int stages = chapter.GetStageCount(Difficulty);
        if (stages == 0 || HighestCleared(chapter, Difficulty) is not { } cleared)
            return false;
        Chapter = chapter;
        ChapterIndex = Catalog.chapters.IndexOf(chapter);
        int lastOpen = Following(cleared, stages);
        bool wasJustCleared = cleared > before && Stage <= cleared;
        Stage = wasJustCleared ? lastOpen : Math.Min(Stage, lastOpen);
        return true;
    }

    bool TryTakePlayed() => TryTake(NextStage.LatestPlayed(Catalog));

    bool TryTake(CampaignChapterDefinition? chapter)
    {
        if (chapter is null)
            return false;
        Take(chapter);
        return true;
    }

    /// <summary>
    /// Chooses the stage after the last cleared one. It is a hard one when all normal stages are cleared.
    /// </summary>
    void Take(CampaignChapterDefinition chapter)
    {
        Chapter = chapter;
        ChapterIndex = Catalog.chapters.IndexOf(chapter);
        TrySelect(CampaignDifficulty.Normal);
        // Only the last normal stage can be chosen although it is cleared.
        if (Chapter.GetStageCount(CampaignDifficulty.Hard) > 0 && Campaign.IsStageCleared(Chosen.Route))
            TrySelect(CampaignDifficulty.Hard);
    }

    /// <summary>The stage after the last cleared one, or else the last of all.</summary>
    static int Following(int cleared, int stages) => Math.Min(cleared + 1, Math.Max(0, stages - 1));

    /// <inheritdoc cref="ClearedStages.HighestOf"/>
    static int? HighestCleared(CampaignChapterDefinition? chapter, CampaignDifficulty difficulty) =>
        chapter is null ? null : ClearedStages.Now.HighestOf(chapter.chapterId, difficulty);
}
