using System.Diagnostics.CodeAnalysis;
using Engine;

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

    public static bool HasAuthoritativeProgress => Progress.legacyMigrationCompleted;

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

    /// <summary>
    /// Whether the campaign's progress and the save's own count (HNSC) disagree about the first chapter.
    /// </summary>
    public static bool NeedsLegacyHnscSynchronization() => NeedsLegacyHnscSynchronization(Progress, HighestNormal);

    public static bool NeedsLegacyHnscSynchronization(CampaignProgressData progress, int highestNormalStageCleared)
    {
        if (highestNormalStageCleared < 0 && GetStoredChapterOneNormalHighestClearedStageIndex(progress) < 0)
            return false;
        return !progress.legacyMigrationCompleted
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
        progress.legacyMigrationCompleted && Find(progress, Chapter1Id, CampaignDifficulty.Normal) is not null;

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
