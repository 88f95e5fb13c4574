namespace Server;

/// <summary>
/// The account's progress in the campaign, and the rules that depend on it. A "track" is one chapter on one difficulty.
/// Stages are counted from 0 here. What the content says about them is in <see cref="Chapters"/>.
/// </summary>
static class Campaign
{
    public const string FirstChapterId = "main_001";

    public static CampaignProgressData Of(Account account)
    {
        CampaignProgressData progress = account.Get<CampaignProgressData>();
        if (progress.tracks.Count > 0)
            return progress;
        // Nothing has to be converted for a new account.
        progress.legacyMigrationCompleted = true;
        progress.tracks.Add(new() { chapterId = FirstChapterId, unlocked = true });
        return progress;
    }

    /// <param name="stageIndex">Below 0 for the stage after the highest one that was cleared.</param>
    public static CampaignStageRoute FirstChapter(Account account, int stageIndex) =>
        new() { chapterId = FirstChapterId, stageIndex = stageIndex >= 0 ? stageIndex : NextAtGate(account) };

    public static bool IsFirstChapter(CampaignStageRoute route) =>
        route is { chapterId: FirstChapterId, difficulty: CampaignDifficulty.Normal };

    public static int HighestNormal(Account account) => HighestNormal(account, FirstChapterId);

    /// <summary>The highest normal stage of the chapter that was cleared; -1 for none.</summary>
    public static int HighestNormal(Account account, string chapterId) =>
        Highest(account, new() { chapterId = chapterId });

    /// <summary>Whether all normal stages of the chapter are cleared.</summary>
    public static bool IsChapterCleared(Account account, string chapterId) =>
        HighestNormal(account, chapterId) == Chapters.LastNormal(account, chapterId);

    /// <summary>
    /// Sets the progress of the first chapter, for developers. If it goes back, everything that was reached after that
    /// stage is removed.
    /// </summary>
    public static void SetHighestNormal(Account account, int stageIndex)
    {
        CampaignStageRoute first = FirstChapter(account, 0);
        CampaignProgressData progress = Of(account);
        CampaignTrackProgress track = Track(progress, first)!; // Every account has this track from the beginning.
        int last = Chapters.LastNormal(account, first.chapterId);
        track.highestClearedStageIndex = Math.Clamp(stageIndex, -1, last);
        if (stageIndex >= last)
        {
            OpenNext(account, progress, first.chapterId, []);
            return;
        }
        progress.tracks.RemoveAll(other => other != track);
        progress.stageStates.RemoveAll(state =>
            state.chapterId != first.chapterId || state.difficulty != first.difficulty || state.stageIndex > stageIndex
        );
    }

    public static bool IsUnlocked(Account account, CampaignStageRoute route) =>
        Track(Of(account), route) is { } track && route.stageIndex <= track.highestClearedStageIndex + 1;

    public static bool IsCleared(Account account, CampaignStageRoute route) =>
        Highest(account, route) >= route.stageIndex;

    /// <summary>
    /// The stars of all normal stages together. A cleared stage has at least one, even if no objectives were recorded
    /// for it.
    /// </summary>
    public static int Stars(Account account)
    {
        CampaignProgressData progress = Of(account);
        int stars = 0;
        foreach (CampaignTrackProgress track in progress.tracks.Where(IsNormal))
            for (int stage = 0; stage <= track.highestClearedStageIndex; stage++)
            {
                var route = new CampaignStageRoute { chapterId = track.chapterId, stageIndex = stage };
                stars += Math.Max(1, KnownState(progress, route)?.maxStars ?? 0);
            }
        return stars;

        static bool IsNormal(CampaignTrackProgress track) => track.difficulty == CampaignDifficulty.Normal;
    }

    /// <summary>Gives all stars of a stage to the player; false if there was none left to give.</summary>
    public static bool WinAllStars(Account account, CampaignStageRoute route)
    {
        CampaignStageState state = EnsureState(Of(account), route);
        int stars = Chapters.Objectives(account, route).Count;
        if (state.maxStars >= stars)
            return false;
        state.maxStars = stars;
        state.completedObjectiveMask = (1 << stars) - 1;
        return true;
    }

    public static float Scale(Account account, CampaignStageRoute route) =>
        OldStages.ScaleOf(route.stageIndex, Highest(account, route));

    /// <inheritdoc cref="OldStages.ScaleAtGate"/>
    public static float ScaleAtGate(Account account, CampaignStageRoute route) =>
        OldStages.ScaleAtGate(route.stageIndex, NextAtGate(account));

    /// <summary>
    /// How many star seeds a run earns with these floors; none if the content no longer has its chapter.
    /// </summary>
    /// <param name="floors">The number of cleared floors, which can't be more than the run has.</param>
    public static int StarSeeds(Account account, Run run, int floors)
    {
        if (Chapters.Find(account, run.route.chapterId) is not { } chapter)
            return 0;
        int order = StarSeedReward.Order(
            run.route.difficulty,
            run.route.stageIndex,
            Chapters.LastNormal(account, run.route.chapterId) + 1,
            chapter.normalStarSeedRewardStartOrderOverride,
            chapter.hardStarSeedRewardStartOrderOverride,
            chapter.starSeedRewardOrderStepOverride
        );
        return StarSeedReward.Amount(order, floors, run.multiplier, run.scale);
    }

    /// <summary>Records a cleared stage with its stars, and unlocks what comes after it.</summary>
    /// <param name="metrics">
    /// What the game has measured for the objectives. If it is null, only the objective to clear the stage counts.
    /// </param>
    public static StageClear Clear(Account account, CampaignStageRoute route, CampaignStageClearMetrics? metrics)
    {
        CampaignProgressData progress = Of(account);
        CampaignTrackProgress track = Track(progress, route)
            ?? throw new InvalidOperationException("A stage was played that is locked.");
        var clear = new StageClear { isFirst = route.stageIndex > track.highestClearedStageIndex };
        track.highestClearedStageIndex = Math.Max(track.highestClearedStageIndex, route.stageIndex);
        CampaignStageState state = EnsureState(progress, route);
        if (route.difficulty == CampaignDifficulty.Normal)
        {
            int before = state.maxStars;
            List<StageObjective> objectives = Chapters.Objectives(account, route);
            for (int i = 0; i < objectives.Count; i++)
                if (IsMet(objectives[i], metrics))
                    state.completedObjectiveMask |= 1 << i;
            state.maxStars = int.PopCount(state.completedObjectiveMask);
            clear.newStars = state.maxStars - before;
        }
        if (!clear.isFirst)
            return clear;
        state.firstClearRewardClaimed = true;
        if (
            route.difficulty == CampaignDifficulty.Normal
            && route.stageIndex == Chapters.LastNormal(account, route.chapterId)
        )
            OpenNext(account, progress, route.chapterId, clear.unlocked);
        return clear;
    }

    public static CampaignStageState EnsureState(CampaignProgressData progress, CampaignStageRoute route)
    {
        if (KnownState(progress, route) is { } known)
            return known;
        var state = new CampaignStageState
        {
            chapterId = route.chapterId,
            difficulty = route.difficulty,
            stageIndex = route.stageIndex,
        };
        progress.stageStates.Add(state);
        return state;
    }

    static CampaignStageState? KnownState(CampaignProgressData progress, CampaignStageRoute route) =>
        progress.stageStates.Find(state =>
            state.chapterId == route.chapterId
            && state.difficulty == route.difficulty
            && state.stageIndex == route.stageIndex
        );

    static void OpenNext(Account account, CampaignProgressData progress, string chapterId, List<string> unlocked)
    {
        List<Chapter> chapters = account.Content.Get<CampaignRules>(CampaignRules.ResourceName).chapters;
        Chapter? next = chapters.ElementAtOrDefault(chapters.FindIndex(chapter => chapter.chapterId == chapterId) + 1);
        Open(chapterId, CampaignDifficulty.Hard);
        if (next is not null)
            Open(next.chapterId, CampaignDifficulty.Normal);

        void Open(string id, CampaignDifficulty difficulty)
        {
            if (Track(progress, new() { chapterId = id, difficulty = difficulty }) is not null)
                return;
            progress.tracks.Add(
                new()
                {
                    chapterId = id,
                    difficulty = difficulty,
                    unlocked = true,
                }
            );
            unlocked.Add($"{id}:{difficulty}");
        }
    }

    static bool IsMet(StageObjective objective, CampaignStageClearMetrics? metrics) =>
        objective.type switch
        {
            CampaignStageObjectiveType.ClearStage => true,
            CampaignStageObjectiveType.DefeatBossWithinSeconds => metrics
                is { metricsComplete: true, bossDefeatElapsedMilliseconds: >= 0 and var taken }
                && taken <= objective.intValue * 1000L,
            CampaignStageObjectiveType.HitCountAtMost => metrics is { metricsComplete: true }
                && metrics.playerHitCount <= objective.intValue,
            CampaignStageObjectiveType.Custom => false,
        };

    /// <summary>The first normal stage that isn't cleared; once all are, the last one.</summary>
    static int NextAtGate(Account account) =>
        Math.Min(HighestNormal(account) + 1, Chapters.LastNormal(account, FirstChapterId));

    /// <summary>The highest stage of the track that was cleared; -1 for none.</summary>
    static int Highest(Account account, CampaignStageRoute route) =>
        Track(Of(account), route)?.highestClearedStageIndex ?? -1;

    static CampaignTrackProgress? Track(CampaignProgressData progress, CampaignStageRoute route) =>
        progress.tracks.Find(track => track.chapterId == route.chapterId && track.difficulty == route.difficulty);
}
