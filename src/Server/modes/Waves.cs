/*
 * Answers two requests about the wave mode: one reads the progress in a chapter, the other claims
 * a cleared level. Both look the chapter up in the content and then take the account's own record
 * for it, which is created when missing. A claim changes that record in place, and since the
 * answer holds the same object, it shows the new state.
 */
namespace Server;

/// <summary>The levels that an account has won in the wave mode. Each gives its reward only the first time.</summary>
static class Waves
{
    [Function("gameWaveGetChapterProgress")]
    static WaveModeProgressResponse Get(Account account, WaveModeProgressRequest asked) =>
        Find(account, asked.chapterId) is { } chapter
            ? new()
            {
                ok = true,
                unlocked = chapter.unlockCondition.IsMet(account),
                progress = ProgressOf(account, chapter.chapterId),
            }
            : new();

    [Function("gameWaveClaimClearReward", "claimId", Again = nameof(TellAgain))]
    static WaveModeClaimResponse Claim(Account account, WaveModeClaimRequest asked)
    {
        var answer = new WaveModeClaimResponse { claimId = asked.claimId, grantedRewards = [] };
        if (Find(account, asked.chapterId) is not { } chapter)
            return answer;
        WaveModeChapterProgress progress = ProgressOf(account, chapter.chapterId);
        answer.unlocked = chapter.unlockCondition.IsMet(account);
        answer.progress = progress;
        // A claim turned away from here on still tells the unlock state and the progress, but
        // leaves ok unset.
        if (
            !asked.markCleared
            || !answer.unlocked
            || chapter.stages.Find(stage => stage.level == asked.challengeLevel) is not { } level
        )
            return answer;
        // Levels open in order: with 3 as the highest cleared, levels 1 to 4 pass and 5 is
        // refused.
        bool isOpen = level.level <= progress.highestClearedLevel + 1;
        if (!isOpen || !Journey.Of(account).TryWalk(account, WaveRules.Floors))
            return answer;
        answer.ok = true;
        // Replaying level 2 after clearing 5 must not lower the progress to 2.
        progress.highestClearedLevel = Math.Max(progress.highestClearedLevel, level.level);
        // A replay is accepted with ok set, but its list of rewards stays empty.
        if (progress.firstClearRewardClaimedLevels.Contains(level.level))
            return answer;
        progress.firstClearRewardClaimedLevels.Add(level.level);
        foreach (StageReward reward in level.firstClearRewards)
            answer.grantedRewards.Add(EventRewards.Give(account, reward.itemType, reward.amount));
        return answer;
    }

    /// <summary>Fills the current progress into a repeated answer.</summary>
    static WaveModeClaimResponse TellAgain(Account account, WaveModeClaimResponse first)
    {
        // Only accepted claims are repeated, and those have the progress in their chapter.
        first.progress = ProgressOf(account, first.progress!.chapterId!);
        return first;
    }

    static WaveChapter? Find(Account account, string id) =>
        account.Content.All<WaveChapter>().FirstOrDefault(chapter => chapter.chapterId == id);

    /// <summary>
    /// Adds a record for whatever id it gets, so callers first make sure that the chapter exists.
    /// </summary>
    static WaveModeChapterProgress ProgressOf(Account account, string id)
    {
        List<WaveModeChapterProgress> all = account.Get<WaveProgress>().chapters;
        WaveModeChapterProgress? progress = all.Find(one => one.chapterId == id);
        if (progress is null)
        {
            progress = new() { chapterId = id };
            all.Add(progress);
        }
        return progress;
    }
}

sealed class WaveProgress
{
    public List<WaveModeChapterProgress> chapters = [];
}

/// <inheritdoc cref="ChallengeChapter"/>
[Folder("modes/waves")]
public sealed class WaveChapter : ContentRecord
{
    /// <summary>
    /// Progress is stored under this id; changing it makes players start the chapter anew.
    /// </summary>
    public string chapterId = "";
    public ModeUnlock unlockCondition = new();
    public List<WaveLevel> stages = [];
}

public sealed class WaveLevel
{
    /// <summary>
    /// Numbers need to be without gaps: after 1 and 2, a level 4 stays closed, since only 3 would
    /// open.
    /// </summary>
    public int level = 1;
    public List<StageReward> firstClearRewards = [];
}
