using System.Diagnostics.CodeAnalysis;
using Engine;
using OutGame.Backend;

/// <summary>
/// What the rest of the game asks about the campaign. <see cref="ClearedStages"/> knows how far the player has come,
/// and <see cref="CampaignAnswers"/> keeps that up to date. <see cref="CampaignStage"/> has what he reads of one stage.
/// Stages are counted from 0.
/// </summary>
public static partial class CampaignProgressService
{
    public const string Chapter1Id = "main_001",
        Chapter2Id = "main_002",
        Chapter3Id = "main_003";

    /// <summary>Once this stage is cleared, the player may choose any stage that is open.</summary>
    public const int StageSelectionUnlockHighestIndex = 9;
    public const int LegacyChapterOneNormalLastStageIndex = 49;

    internal const int MostStars = 3;

    static CampaignProgressData Progress => SaveLoadDataManager.Instance.Server.campaignProgress;
    static CampaignAnswers Answers => Game.Own<CampaignAnswers>();

    // How far the player has come.

    /// <param name="track">Only for reading: it may be a copy, with clears that the server hasn't heard of yet.</param>
    public static bool TryGetTrack(
        string chapterId,
        CampaignDifficulty difficulty,
        [NotNullWhen(true)] out CampaignTrackProgress? track
    ) => (track = ClearedStages.Now.FindTrack(chapterId, difficulty)) is not null;

    public static bool IsStageCleared(CampaignStageRoute route) => ClearedStages.Now.Has(route);

    public static int GetMaxStars(CampaignStageRoute? route) => ClearedStages.Now.StarsOf(route);

    /// <param name="catalog">Left out, the game's own.</param>
    public static int GetTotalNormalStars(CampaignCatalogData? catalog = null) =>
        ClearedStages.Now.StarsOf(catalog ?? CampaignCatalogData.LoadDefault());

    /// <inheritdoc cref="ClearedStages.ObjectivesMet"/>
    public static int GetCompletedObjectiveMask(CampaignStageRoute route) => ClearedStages.Now.ObjectivesMet(route);

    /// <inheritdoc cref="CampaignAnswers.ObjectivesOf"/>
    public static IReadOnlyList<CampaignStageObjectiveDefinition> GetObjectiveDefinitions(
        CampaignChapterDefinition? chapter,
        CampaignDifficulty difficulty,
        int stageIndex
    ) => chapter is null ? [] : Answers.ObjectivesOf(chapter, difficulty, stageIndex);

    public static EntryState GetEntryState(CampaignStageRoute route) => ClearedStages.Now.EntryOf(route);

    /// <summary>
    /// Whether the player chooses his stage on the map, and may go back to those that he has cleared.
    /// </summary>
    public static bool IsStageSelectionUnlocked() => ClearedStages.Now.MayGoBack;

    // What the server tells.

    public static bool HasAuthoritativeProgress => Progress.legacyMigrationCompleted;

    public static bool CanOpenStageSelection() => ClearedStages.Now.AreKnown;

    /// <inheritdoc cref="CampaignAnswers.IsReadOwed"/>
    public static bool IsReadOwed => Answers.IsReadOwed;

    /// <inheritdoc cref="CampaignAnswers.Take"/>
    public static void Take(CampaignProgressData? progress, ReadTicket asked, bool saveImmediately = false)
    {
        if (progress is not null)
            Answers.Take(progress, asked, saveImmediately);
    }

    /// <summary>Calls at the same time share one question. Cancelling one of them leaves the others waiting.</summary>
    public static Task<CampaignGetProgressResponse> RefreshAsync(CancellationToken ct = default) =>
        Answers.Read().WaitAsync(ct);

    /// <inheritdoc cref="CampaignAnswers.ReadAhead"/>
    public static Task ReadAheadAsync() => Answers.ReadAhead();

    /// <inheritdoc cref="OlderCount.TakeConfirmed"/>
    public static void ApplyConfirmedHighestNormalStageCleared(int value) => OlderCount.TakeConfirmed(value);

    /// <summary>Whether the campaign's progress and the save's own count (HNSC) disagree.</summary>
    public static bool NeedsLegacyHnscSynchronization() =>
        NeedsLegacyHnscSynchronization(Progress, OlderCount.HighestCleared);

    /// <inheritdoc cref="OlderCount.AgreeWithServer"/>
    public static Task<bool> SynchronizeLegacyHnscIfNeededAsync(CancellationToken ct = default) =>
        OlderCount.AgreeWithServer(ct);

    public static void NotifyHighestNormalStageClearedChanged() => _ = SynchronizeLegacyHnscIfNeededAsync();

    /// <inheritdoc cref="OlderCount.ToldBy"/>
    public static int GetStoredChapterOneNormalHighestClearedStageIndex(CampaignProgressData progress) =>
        OlderCount.ToldBy(progress);

    // Where the run in progress takes place.

    /// <inheritdoc cref="RunRoute.Now"/>
    public static bool TryGetActiveRoute([NotNullWhen(true)] out CampaignStageRoute? route) =>
        (route = RunRoute.Now) is not null;

    /// <inheritdoc cref="RunRoute.ForgetCleared"/>
    public static bool ClearCompletedActiveRoute() => RunRoute.ForgetCleared();

    /// <inheritdoc cref="RunRoute.ToTell"/>
    public static bool TryResolveAnalyticsStageRoute(
        GameModeType gameMode,
        bool isInRunState,
        ActiveRunData activeRun,
        [NotNullWhen(true)] out CampaignStageRoute? route
    ) => (route = RunRoute.ToTell(gameMode, isInRunState, activeRun)) is not null;

    /// <summary>Whether a stage may be entered, and what it pays.</summary>
    /// <param name="IsReplay">The stage was cleared before.</param>
    /// <param name="HighestClearedStageIndex">
    /// The highest cleared stage in the same chapter and difficulty; -1 for none.
    /// </param>
    public readonly record struct EntryState(
        bool CanEnter,
        bool IsReplay,
        float RewardScale,
        int HighestClearedStageIndex
    );
}
