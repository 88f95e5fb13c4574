/// <summary>
/// Which stages of the campaign are cleared, which of them the player may enter, and their stars. Hard stages have no
/// stars.
/// </summary>
/// <param name="told">What the server has told.</param>
/// <param name="own">The save's own count, see <see cref="OlderCount"/>; -1 without one.</param>
readonly struct ClearedStages(CampaignProgressData told, int own)
{
    public static ClearedStages Now =>
        new(SaveLoadDataManager.Instance.Server.campaignProgress, OlderCount.HighestCleared);

    /// <summary>Once he has cleared ten stages, the player may go back to any of them.</summary>
    public bool MayGoBack =>
        HighestOf(CampaignProgressService.Chapter1Id, CampaignDifficulty.Normal)
        >= CampaignProgressService.StageSelectionUnlockHighestIndex;

    /// <summary>
    /// Whether the server has told how far he is, also with what was cleared before there were chapters.
    /// </summary>
    public bool AreKnown =>
        told.legacyMigrationCompleted
        && FindTold(told, CampaignProgressService.Chapter1Id, CampaignDifficulty.Normal) is not null;

    /// <summary>
    /// The highest cleared stage; -1 for none. Null as long as the chapter isn't open at that difficulty.
    /// </summary>
    public int? HighestOf(string chapterId, CampaignDifficulty difficulty) =>
        FindTrack(chapterId, difficulty) is { } track && IsOpen(chapterId, difficulty, track)
            ? track.highestClearedStageIndex
            : null;

    /// <summary>
    /// How many normal stages of the chapter are cleared. Those of the first one count even before the server has told
    /// anything.
    /// </summary>
    public int CountIn(string chapterId) => LastIn(chapterId, CampaignDifficulty.Normal) + 1;

    /// <summary>Whether the server has told that the chapter isn't open yet.</summary>
    public bool IsLocked(string chapterId) =>
        FindTold(told, chapterId, CampaignDifficulty.Normal) is { } track
        && !IsOpen(chapterId, CampaignDifficulty.Normal, track);

    /// <summary>Only for reading: it may be a copy, with clears that the server hasn't heard of yet.</summary>
    public CampaignTrackProgress? FindTrack(string chapterId, CampaignDifficulty difficulty)
    {
        if (FindTold(told, chapterId, difficulty) is not { } track)
            return null;
        int highest = OlderCount.HigherOf(chapterId, difficulty, track.highestClearedStageIndex, own);
        return highest == track.highestClearedStageIndex
            ? track
            : new()
            {
                chapterId = track.chapterId,
                difficulty = difficulty,
                unlocked = track.unlocked,
                highestClearedStageIndex = highest,
            };
    }

    public CampaignProgressService.EntryState EntryOf(CampaignStageRoute route)
    {
        if (route is not { IsValid: true } || HighestOf(route.chapterId, route.difficulty) is not { } highest)
            return new(CanEnter: false, IsReplay: false, RewardScale: 1, HighestClearedStageIndex: -1);
        if (route.stageIndex > highest)
            return new(CanEnter: route.stageIndex == highest + 1, IsReplay: false, RewardScale: 1, highest);
        return new(CanEnter: MayGoBack, IsReplay: true, OldStages.ScaleOf(route.stageIndex, highest), highest);
    }

    public bool Has(CampaignStageRoute route) =>
        route is { IsValid: true } && LastIn(route.chapterId, route.difficulty) >= route.stageIndex;

    public int StarsOf(CampaignStageRoute? route)
    {
        if (route is not { IsValid: true, difficulty: CampaignDifficulty.Normal })
            return 0;
        int cleared = Has(route) ? 1 : 0;
        return Find(route) is { } state
            ? Math.Max(cleared, Math.Min(CampaignProgressService.MostStars, state.maxStars))
            : cleared;
    }

    public int StarsOf(CampaignCatalogData catalog)
    {
        int stars = 0;
        foreach (CampaignChapterDefinition chapter in catalog.chapters)
            for (int stage = 0; stage < chapter.GetStageCount(CampaignDifficulty.Normal); stage++)
                stars += StarsOf(new CampaignStageRoute { chapterId = chapter.chapterId, stageIndex = stage });
        return stars;
    }

    /// <summary>Which objectives were met: one bit for each, in their order.</summary>
    public int ObjectivesMet(CampaignStageRoute route)
    {
        if (route is not { IsValid: true, difficulty: CampaignDifficulty.Normal })
            return 0;
        if (Find(route) is { } state)
            return Math.Max(0, state.completedObjectiveMask);
        // Only the clear itself is known, which is the first objective.
        return StarsOf(route) > 0 ? 1 : 0;
    }

    /// <summary>The first chapter can never be locked.</summary>
    public static bool IsOpen(string chapterId, CampaignDifficulty difficulty, CampaignTrackProgress track) =>
        track.unlocked || OlderCount.Knows(chapterId, difficulty);

    /// <summary>Without the save's own count.</summary>
    public static CampaignTrackProgress? FindTold(
        CampaignProgressData progress,
        string chapterId,
        CampaignDifficulty difficulty
    )
    {
        foreach (CampaignTrackProgress track in progress.tracks)
            if (track.chapterId == chapterId && track.difficulty == difficulty)
                return track;
        return null;
    }

    /// <summary>
    /// The highest cleared stage; -1 for none. Older clears, which the server has imported, count like the save's own.
    /// </summary>
    int LastIn(string chapterId, CampaignDifficulty difficulty) =>
        OlderCount.HigherOf(
            chapterId,
            difficulty,
            FindTold(told, chapterId, difficulty)?.highestClearedStageIndex ?? -1,
            Math.Max(own, told.legacyImportedNormalOneStarThroughStageIndex)
        );

    CampaignStageState? Find(CampaignStageRoute route)
    {
        foreach (CampaignStageState state in told.stageStates)
            if (
                state.stageIndex == route.stageIndex
                && state.difficulty == route.difficulty
                && state.chapterId == route.chapterId
            )
                return state;
        return null;
    }
}
