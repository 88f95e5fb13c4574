/*
 * Keeps wave progress by chapter in memory for the current account, backed by JSON stored under a
 * key of account and chapter. ApplyServerProgress writes both and then raises Changed, while the
 * reading methods go through Get, which turns to the stored copy when memory has none. Both reach
 * the dictionary through Of, which empties it when the account has changed.
 */
using Engine;

/// <summary>
/// The player's progress in the waves, as the server last told it. It is stored on this device, so that screens can
/// show it at once.
/// </summary>
public static class WaveModeProgressCache
{
    const string KeyPrefix = "wave.chapter.progress.";

    /// <summary>The server has told the progress of a chapter.</summary>
    public static event Action? Changed
    {
        add => Game.Own<Known>().Changed += value;
        remove => Game.Own<Known>().Changed -= value;
    }

    public static int GetMaxUnlockedLevel(WaveModeChapterDefinition? chapter) =>
        chapter?.GetMaxUnlockedLevel(Get(chapter.ChapterId).highestClearedLevel) ?? 1;

    public static bool HasClaimedReward(string chapterId, int level) =>
        Get(chapterId).firstClearRewardClaimedLevels.Contains(level);

    public static bool IsChapterUnlocked(WaveModeChapterDefinition chapter)
    {
        if (chapter.UnlockCondition is not { } needed)
            return false;
        ServerAuthorityData server = SaveLoadDataManager.Instance.Server;
        // In the first chapter, clears count even before the server has heard of them.
        int? cleared =
            needed.CampaignChapterId == CampaignProgressService.Chapter1Id
                ? server.highestNormalStageCleared
                : server
                    .campaignProgress.tracks.Find(track =>
                        track.chapterId == needed.CampaignChapterId
                        && track is { difficulty: CampaignDifficulty.Normal, unlocked: true }
                    )
                    ?.highestClearedStageIndex;
        // The index counts from 0: required stage 10 needs index 9, as 9 + 1 >= 10. Without an
        // unlocked track, cleared is null and the comparison gives false.
        return cleared + 1 >= needed.RequiredNormalStageNumber;
    }

    /// <summary>
    /// Replaces the known progress even with a lower level; WaveModeProgressService merges it with
    /// earlier answers before calling this.
    /// </summary>
    public static void ApplyServerProgress(WaveModeChapterProgress progress)
    {
        string? id = progress.chapterId;
        if (string.IsNullOrWhiteSpace(id))
            return;
        // Has its own list, so later changes to the caller's don't reach the cache.
        var own = new WaveModeChapterProgress
        {
            chapterId = id,
            highestClearedLevel = Math.Max(0, progress.highestClearedLevel),
            firstClearRewardClaimedLevels = [.. progress.firstClearRewardClaimedLevels],
        };
        string uid = WaveModeProgressService.CurrentAccountUid;
        Of(uid)[id] = own;
        if (uid.Length > 0)
            StoredJson.Write(KeyOf(uid, id), own);
        // Comes last, so that listeners who read the progress at once get the new one.
        Game.Own<Known>().Tell();
    }

    static WaveModeChapterProgress Get(string id)
    {
        string uid = WaveModeProgressService.CurrentAccountUid;
        Dictionary<string, WaveModeChapterProgress> known = Of(uid);
        if (known.TryGetValue(id, out WaveModeChapterProgress? progress))
            return progress;
        WaveModeChapterProgress? kept = StoredJson.Read<WaveModeChapterProgress>(KeyOf(uid, id));
        // A stored entry that names another chapter is ignored. The empty one is remembered too,
        // which spares further reads of the storage.
        known[id] = kept?.chapterId == id ? kept : new() { chapterId = id };
        return known[id];
    }

    static Dictionary<string, WaveModeChapterProgress> Of(string uid)
    {
        Known known = Game.Own<Known>();
        // Only memory is emptied; the other account's stored progress stays under its own keys.
        if (known.Uid != uid)
            known.Chapters.Clear();
        known.Uid = uid;
        return known.Chapters;
    }

    static string KeyOf(string uid, string id) => $"{KeyPrefix}{uid}.{id}";

    sealed class Known
    {
        public string Uid = "";
        public Dictionary<string, WaveModeChapterProgress> Chapters { get; } = new(StringComparer.Ordinal);
        public event Action? Changed;

        public void Tell() => Changed.Tell("campaign");
    }
}
