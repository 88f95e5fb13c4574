/*
 * Answers screens from the progress that was last told or that this device has stored, without a
 * request of its own. New progress comes in through Chapters, by a read, a claim's answer or
 * ApplyServerProgress, and Changed then tells the screens.
 */
using Engine;
using OutGame.Backend;

/// <summary>
/// How far the player came in the waves, for screens. <see cref="WaveModeProgressService"/> asks for it.
/// </summary>
public static class WaveModeProgressCache
{
    const string KeyPrefix = "wave.chapter.progress.";

    /// <inheritdoc cref="ToldChapters{T}.Changed"/>
    public static event Action? Changed
    {
        add => Chapters.Changed += value;
        remove => Chapters.Changed -= value;
    }

    internal static ToldChapters<WaveModeChapterProgress> Chapters => Game.Own<Known>();

    /// <summary>
    /// A chapter without known progress counts as having level 0 cleared, and no chapter at all
    /// gives 1.
    /// </summary>
    public static int GetMaxUnlockedLevel(WaveModeChapterDefinition? chapter) =>
        chapter?.GetMaxUnlockedLevel(Chapters.Find(chapter.ChapterId)?.highestClearedLevel ?? 0) ?? 1;

    public static bool HasClaimedReward(string chapterId, int level) =>
        Chapters.Find(chapterId)?.firstClearRewardClaimedLevels.Contains(level) == true;

    public static bool IsChapterUnlocked(WaveModeChapterDefinition chapter) =>
        ModeUnlocks.IsMet(chapter.UnlockCondition);

    /// <summary>
    /// Replaces what is known without merging, unlike WaveClaims.Take. Progress without a chapter
    /// id is ignored, since the id is its key.
    /// </summary>
    public static void ApplyServerProgress(WaveModeChapterProgress progress)
    {
        if (!string.IsNullOrWhiteSpace(progress.chapterId))
            Chapters.Take(progress);
    }

    sealed class Known : ToldChapters<WaveModeChapterProgress>
    {
        /// <summary>
        /// Null when the server grants no answer; Keep then writes nothing, and the stored progress
        /// remains.
        /// </summary>
        protected override async Task<WaveModeChapterProgress?> Ask(string id) =>
            (await BackendClient.Ask(BackendClients.WaveMode.GetProgressAsync(id, CancellationToken.None)))
                .Granted
                ?.progress;

        protected override string IdOf(WaveModeChapterProgress progress) => progress.chapterId ?? "";

        protected override string KeyOf(string uid, string id) => $"{KeyPrefix}{uid}.{id}";
    }
}
