using System.Diagnostics.CodeAnalysis;
using System.Globalization;

/// <summary>
/// A route names a stage by its chapter, difficulty and index. This part knows the route of the run in progress, and
/// chooses the one to suggest for the next run.
/// </summary>
public static partial class CampaignProgressService
{
    // The keys begin above all numbers of stages that are counted without chapters, which are keys too.
    const int MostStages = 5000,
        MostChapters = 100_000,
        FirstSurvivalKey = 1_000_000;

    /// <summary>
    /// The stage that the player has entered last, perhaps in the run in progress. Null before the first.
    /// </summary>
    internal static CampaignStageRoute? LastEntered =>
        TryGetActiveRoute(out CampaignStageRoute? active) ? active : Save.Local.lastEnteredCampaignRoute;

    /// <summary>Where the run in progress takes place, if that is the campaign.</summary>
    public static bool TryGetActiveRoute([NotNullWhen(true)] out CampaignStageRoute? route)
    {
        route = Save.ActiveRun.campaignRoute;
        return route is { IsValid: true };
    }

    /// <summary>Each owner keeps a copy of its own, since a route can be changed.</summary>
    [return: NotNullIfNotNull(nameof(route))]
    public static CampaignStageRoute? CloneRoute(CampaignStageRoute? route) =>
        route is null
            ? null
            : new()
            {
                chapterId = route.chapterId,
                difficulty = route.difficulty,
                stageIndex = route.stageIndex,
            };

    public static bool IsSameStage(
        [NotNullWhen(true)] CampaignStageRoute? one,
        [NotNullWhen(true)] CampaignStageRoute? other
    ) =>
        one is not null
        && other is not null
        && one.stageIndex == other.stageIndex
        && one.difficulty == other.difficulty
        && one.chapterId == other.chapterId;

    /// <summary>The key under which the save keeps the best floor of a campaign stage.</summary>
    public static bool TryGetSurvivalStageKey(CampaignStageRoute? route, out int key)
    {
        key = 0;
        if (route is not { IsValid: true, stageIndex: < MostStages })
            return false;
        string chapter = route.chapterId[(route.chapterId.LastIndexOf('_') + 1)..];
        if (
            chapter.Length == route.chapterId.Length
            || !int.TryParse(chapter, NumberStyles.None, CultureInfo.InvariantCulture, out int number)
            || number is < 1 or > MostChapters
        )
            return false;
        // Each chapter has a range for its normal stages and one for the hard ones.
        int range = 2 * number + (route.difficulty == CampaignDifficulty.Hard ? 1 : 0);
        key = FirstSurvivalKey + range * MostStages + route.stageIndex;
        return true;
    }

    /// <summary>How far along the campaign a stage lies, counted from 1. Later stages pay more star seeds.</summary>
    public static bool TryGetStarSeedRewardOrder(CampaignStageRoute route, out int rewardOrder)
    {
        rewardOrder =
            route is { IsValid: true } && CampaignCatalogData.LoadDefault().GetChapter(route.chapterId) is { } chapter
                ? chapter.GetStarSeedRewardOrder(route.difficulty, route.stageIndex)
                : 0;
        return rewardOrder > 0;
    }

    /// <summary>The stage that telemetry names for the run in progress.</summary>
    public static bool TryResolveAnalyticsStageRoute(
        GameModeType gameMode,
        bool isInRunState,
        ActiveRunData activeRun,
        [NotNullWhen(true)] out CampaignStageRoute? route
    )
    {
        route = null;
        if (
            gameMode != GameModeType.Normal
            || !isInRunState
            || activeRun is not { runInProgress: true }
            || string.IsNullOrWhiteSpace(activeRun.runId)
        )
            return false;
        if (activeRun.campaignRoute is { } own)
            route = own.IsValid && own.stageIndex == activeRun.normalStageIndex ? CloneRoute(own) : null;
        else if (activeRun.normalStageIndex is >= 0 and <= LegacyChapterOneNormalLastStageIndex and var listed)
            route = new() { chapterId = Chapter1Id, stageIndex = listed };
        return route is not null;
    }

    /// <summary>The stage after the last cleared one, in the latest chapter where the player has cleared any.</summary>
    public static bool TryResolveDefaultNextRoute(
        CampaignCatalogData catalog,
        [NotNullWhen(true)] out CampaignStageRoute? route
    )
    {
        route = null;
        if (!HasAuthoritativeProgress)
            return false;
        if (FindPlayedChapter(catalog) is { } chapter)
            route = Next(chapter, prefersHard: false);
        return route is not null;
    }

    /// <summary>The latest chapter in which a stage was cleared; without any, the first one that is open.</summary>
    public static CampaignChapterDefinition? FindPlayedChapter(CampaignCatalogData catalog)
    {
        CampaignChapterDefinition? first = null,
            played = null;
        foreach (CampaignChapterDefinition chapter in catalog.chapters)
        {
            if (!TryGetUnlocked(chapter, CampaignDifficulty.Normal, out CampaignTrackProgress? track))
                continue;
            first ??= chapter;
            if (track.highestClearedStageIndex >= 0)
                played = chapter;
        }
        return played ?? first;
    }

    /// <summary>The stage after the last cleared one, in the chapter that the player has entered last.</summary>
    public static bool TryResolveLastEnteredNextRoute(
        CampaignCatalogData catalog,
        [NotNullWhen(true)] out CampaignStageRoute? route
    )
    {
        route = null;
        if (!HasAuthoritativeProgress)
            return false;
        CampaignStageRoute? last = LastEntered;
        if (last is not { IsValid: true } || catalog.GetChapter(last.chapterId) is not { } chapter)
            return false;
        route = Next(chapter, prefersHard: last.difficulty == CampaignDifficulty.Hard);
        return route is not null;
    }

    /// <summary>The stage that the camp names as the next one.</summary>
    public static bool TryResolveCampDisplayRoute(
        CampaignCatalogData catalog,
        [NotNullWhen(true)] out CampaignStageRoute? route
    ) => TryResolveLastEnteredNextRoute(catalog, out route) || TryResolveDefaultNextRoute(catalog, out route);

    /// <summary>Forgets where the last run took place, once that stage is cleared. The caller saves it.</summary>
    public static bool ClearCompletedActiveRoute()
    {
        if (
            !TryGetActiveRoute(out CampaignStageRoute? route)
            || !TryGetTrack(route.chapterId, route.difficulty, out CampaignTrackProgress? track)
            || track.highestClearedStageIndex < route.stageIndex
        )
            return false;
        Save.ActiveRun.campaignRoute = null;
        Save.ActiveRun.normalStageIndex = -1;
        return true;
    }

    public static bool TryGetUnlocked(
        CampaignChapterDefinition chapter,
        CampaignDifficulty difficulty,
        [NotNullWhen(true)] out CampaignTrackProgress? track
    ) => TryGetTrack(chapter.chapterId, difficulty, out track) && IsTrackUnlocked(chapter.chapterId, difficulty, track);

    /// <summary>
    /// The first stage of the chapter that isn't cleared. Hard stages follow when all normal ones are cleared, or when
    /// the player prefers them. When everything is cleared, it is the last stage.
    /// </summary>
    static CampaignStageRoute? Next(CampaignChapterDefinition chapter, bool prefersHard)
    {
        int stages = chapter.GetStageCount(CampaignDifficulty.Normal),
            hardStages = chapter.GetStageCount(CampaignDifficulty.Hard);
        if (stages == 0 || !TryGetUnlocked(chapter, CampaignDifficulty.Normal, out CampaignTrackProgress? track))
            return null;
        if (
            (prefersHard || track.highestClearedStageIndex >= stages - 1)
            && hardStages > 0
            && TryGetUnlocked(chapter, CampaignDifficulty.Hard, out CampaignTrackProgress? hard)
        )
            return new()
            {
                chapterId = chapter.chapterId,
                difficulty = CampaignDifficulty.Hard,
                stageIndex = Math.Min(hard.highestClearedStageIndex + 1, hardStages - 1),
            };
        return new()
        {
            chapterId = chapter.chapterId,
            stageIndex = Math.Min(track.highestClearedStageIndex + 1, stages - 1),
        };
    }
}
