using System.Diagnostics.CodeAnalysis;
using Engine;
using OutGame.Backend;

/// <summary>
/// The player's progress in the campaign: which stages are open, which are cleared, and how many stars they have. It is
/// what the server last told. Only clears of the first chapter's normal stages count at once, because the save counted
/// them before there were chapters (<see cref="ServerAuthorityData.highestNormalStageCleared"/>, called HNSC in names).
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

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static CampaignProgressData Progress => Save.Server.campaignProgress;
    static CampaignAnswers Answers => Game.Own<CampaignAnswers>();

    /// <summary>
    /// The index of the highest cleared normal stage, as counted before there were chapters; -1 for none.
    /// </summary>
    static int HighestNormal => Save.Server.highestNormalStageCleared;

    public static bool HasAuthoritativeProgress => Progress is { legacyMigrationCompleted: true };

    /// <param name="track">Only for reading: it may be a copy, with clears that the server hasn't heard of yet.</param>
    public static bool TryGetTrack(
        string chapterId,
        CampaignDifficulty difficulty,
        [NotNullWhen(true)] out CampaignTrackProgress? track
    )
    {
        track = Find(Progress, chapterId, difficulty);
        if (track is null)
            return false;
        int highest = GetEffectiveHighestClearedStageIndex(
            chapterId,
            difficulty,
            track.highestClearedStageIndex,
            HighestNormal
        );
        if (highest != track.highestClearedStageIndex)
            track = new()
            {
                chapterId = track.chapterId,
                difficulty = difficulty,
                unlocked = track.unlocked,
                highestClearedStageIndex = highest,
            };
        return true;
    }

    public static int GetEffectiveHighestClearedStageIndex(
        string chapterId,
        CampaignDifficulty difficulty,
        int campaignHighestClearedStageIndex,
        int highestNormalStageCleared
    )
    {
        int campaign = Math.Max(-1, campaignHighestClearedStageIndex);
        return IsFirstNormal(chapterId, difficulty)
            ? Math.Max(campaign, Math.Min(highestNormalStageCleared, LegacyChapterOneNormalLastStageIndex))
            : campaign;
    }

    public static int GetStoredChapterOneNormalHighestClearedStageIndex(CampaignProgressData progress) =>
        Find(progress, Chapter1Id, CampaignDifficulty.Normal) is { } track
            ? Math.Clamp(track.highestClearedStageIndex, -1, LegacyChapterOneNormalLastStageIndex)
            : -1;

    // What may be entered.

    /// <summary>
    /// Whether the campaign's progress and the save's own count (HNSC) disagree about the first chapter.
    /// </summary>
    public static bool NeedsLegacyHnscSynchronization() => NeedsLegacyHnscSynchronization(Progress, HighestNormal);

    public static bool NeedsLegacyHnscSynchronization(CampaignProgressData progress, int highestNormalStageCleared)
    {
        if (highestNormalStageCleared < 0 && GetStoredChapterOneNormalHighestClearedStageIndex(progress) < 0)
            return false;
        return progress is not { legacyMigrationCompleted: true }
            || Find(progress, Chapter1Id, CampaignDifficulty.Normal) is not { } track
            || Math.Clamp(highestNormalStageCleared, -1, LegacyChapterOneNormalLastStageIndex)
                != track.highestClearedStageIndex;
    }

    public static bool IsStageSelectionUnlocked() => IsStageSelectionUnlocked(Progress, HighestNormal);

    /// <summary>Ignores the clears that only the save knows.</summary>
    public static bool IsStageSelectionUnlocked(CampaignProgressData progress) =>
        IsStageSelectionUnlocked(progress, -1);

    public static bool IsStageSelectionUnlocked(CampaignProgressData progress, int highestNormalStageCleared) =>
        Find(progress, Chapter1Id, CampaignDifficulty.Normal) is { } track
        && GetEffectiveHighestClearedStageIndex(
            Chapter1Id,
            CampaignDifficulty.Normal,
            track.highestClearedStageIndex,
            highestNormalStageCleared
        ) >= StageSelectionUnlockHighestIndex;

    public static bool CanOpenStageSelection() => CanOpenStageSelection(Progress);

    public static bool CanOpenStageSelection(CampaignProgressData progress) =>
        progress is { legacyMigrationCompleted: true }
        && Find(progress, Chapter1Id, CampaignDifficulty.Normal) is not null;

    /// <summary>The first chapter can never be locked.</summary>
    public static bool IsTrackUnlocked(string chapterId, CampaignDifficulty difficulty, CampaignTrackProgress track) =>
        track.unlocked || IsFirstNormal(chapterId, difficulty);

    public static EntryState GetEntryState(CampaignStageRoute route)
    {
        if (
            route is not { IsValid: true }
            || !TryGetTrack(route.chapterId, route.difficulty, out CampaignTrackProgress? track)
            || !IsTrackUnlocked(route.chapterId, route.difficulty, track)
        )
            return new(CanEnter: false, IsReplay: false, RewardScale: 1, HighestClearedStageIndex: -1);
        int highest = track.highestClearedStageIndex;
        if (route.stageIndex > highest)
            return new(CanEnter: route.stageIndex == highest + 1, IsReplay: false, RewardScale: 1, highest);
        float scale = OldStages.ScaleOf(route.stageIndex, highest);
        return new(CanEnter: IsStageSelectionUnlocked(), IsReplay: true, scale, highest);
    }

    // Stars and objectives. Hard stages have none.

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

    /// <summary>How far along the campaign a stage lies, counted from 1. Later stages pay more star seeds.</summary>
    public static bool TryGetStarSeedRewardOrder(CampaignStageRoute route, out int rewardOrder)
    {
        rewardOrder =
            route is { IsValid: true } && CampaignCatalogData.LoadDefault().GetChapter(route.chapterId) is { } chapter
                ? chapter.GetStarSeedRewardOrder(route.difficulty, route.stageIndex)
                : 0;
        return rewardOrder > 0;
    }

    // What the server tells.

    /// <inheritdoc cref="CampaignAnswers.IsReadOwed"/>
    public static bool IsReadOwed => Answers.IsReadOwed;

    /// <summary>Called before each request whose answer holds the progress of the campaign. Gives its number.</summary>
    public static int CountQuestion() => Answers.Ask();

    /// <param name="question">
    /// The number of the request; left out, the progress is newer than all answers. If a later request was answered
    /// before, the progress is ignored and the server is asked again.
    /// </param>
    public static void ApplyAuthoritativeProgress(
        CampaignProgressData? progress,
        bool saveImmediately,
        int? question = null
    )
    {
        if (progress is null)
            return;
        if (!Answers.TryTake(question))
        {
            ReadAheadAsync().Watch("reading the campaign");
            return;
        }
        StageBossKillService.PreserveConfirmedCounts(progress);
        Save.Server.campaignProgress = progress;
        int stored = GetStoredChapterOneNormalHighestClearedStageIndex(progress);
        if (Save.Server.highestNormalStageCleared < stored)
        {
            Save.Server.highestNormalStageCleared = stored;
            Save.Server.RefreshEventModeUnlocks();
        }
        PassService.InvalidateCachesForStageProgress();
        Save.SaveCheckpoint(SaveMode.MetaOnly, saveImmediately);
        Answers.Tell();
    }

    /// <summary>
    /// Takes over the highest cleared stage as the server knows it, even when that is lower than ours. Clears that are
    /// still waiting to be sent to the server count on top.
    /// </summary>
    /// <param name="value"><see cref="int.MinValue"/> when the server has told none.</param>
    public static void ApplyConfirmedHighestNormalStageCleared(int value)
    {
        if (value == int.MinValue)
            return;
        int untold = DurableOutboundQueue
            .SnapshotForUid(Save.Identity.Owner)
            .Where(static item =>
                item.type == QueueItemType.RunConfirmClear
                && (
                    RouteInKey.Read(item.idempotencyKey) is not { } route
                    || IsFirstNormal(route.chapterId, route.difficulty)
                )
            )
            .Select(static item => item.Payload<DurableOutboundQueue.RunConfirmClearPayload>()?.clearedStageIndex ?? -1)
            .DefaultIfEmpty(-1)
            .Max();
        Save.Server.highestNormalStageCleared = Math.Max(untold, value);
        int border = ModeUnlocks.StageFor(GameModeType.BorderBlockade) - 1;
        if (value >= border && GetStoredChapterOneNormalHighestClearedStageIndex(Progress) < border)
            Game.Find<BorderBlockadeService>()?.InvalidateOverview();
        Save.Server.RefreshEventModeUnlocks();
        Save.SaveAccountSoon();
    }

    /// <summary>Calls at the same time share one question. Cancelling one of them leaves the others waiting.</summary>
    public static Task<CampaignGetProgressResponse> RefreshAsync(CancellationToken ct = default) =>
        Answers.Read().WaitAsync(ct);

    /// <summary>
    /// Reads the progress before anybody waits for it. Nothing is lost when the server can't be reached: the camp soon
    /// asks again.
    /// </summary>
    public static async Task ReadAheadAsync()
    {
        try
        {
            await BackendClient.Ask(RefreshAsync());
        }
        // Thrown when the answer about defeated bosses can't be used.
        catch (InvalidOperationException problem)
        {
            Log.Info($"[CampaignProgress] {problem.Message}");
        }
    }

    /// <summary>Asks the server when the two disagree. False while they still do.</summary>
    public static async Task<bool> SynchronizeLegacyHnscIfNeededAsync(CancellationToken ct = default)
    {
        if (!NeedsLegacyHnscSynchronization())
            return true;
        try
        {
            CampaignGetProgressResponse answer = await RefreshAsync(ct);
            if (answer is { ok: true, migrationDeferredForActiveLegacyRun: false } && !NeedsLegacyHnscSynchronization())
                return true;
            Log.Warning(
                "[CampaignProgress] Legacy HNSC synchronization is still pending; "
                    + $"deferred={answer.migrationDeferredForActiveLegacyRun}."
            );
        }
        catch (Exception problem)
        {
            Log.Warning($"[CampaignProgress] Legacy HNSC synchronization failed: {problem.Message}");
        }
        return false;
    }

    public static void NotifyHighestNormalStageClearedChanged()
    {
        if (NeedsLegacyHnscSynchronization())
            SynchronizeLegacyHnscIfNeededAsync().Watch("reading the campaign");
    }

    static bool IsFirstNormal(string chapterId, CampaignDifficulty difficulty) =>
        chapterId == Chapter1Id && difficulty == CampaignDifficulty.Normal;

    static CampaignTrackProgress? Find(CampaignProgressData progress, string chapterId, CampaignDifficulty difficulty)
    {
        foreach (CampaignTrackProgress track in progress.tracks)
            if (track.chapterId == chapterId && track.difficulty == difficulty)
                return track;
        return null;
    }

    static CampaignStageState? Find(CampaignProgressData progress, CampaignStageRoute route)
    {
        foreach (CampaignStageState state in progress.stageStates)
            if (
                state.stageIndex == route.stageIndex
                && state.difficulty == route.difficulty
                && state.chapterId == route.chapterId
            )
                return state;
        return null;
    }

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
