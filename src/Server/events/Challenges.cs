/*
 * Keeps an account's progress in challenge chapters and pays for checkpoints and clears. Claim
 * limits the reported floors to the chapter's size, checks the unlock condition, the level and the
 * walked floors, and only then lets Raise, Pass and Win change the progress. Raise records the
 * best floor, Pass and Win return the rewards that are due, and Claim hands them out. They share
 * the ChallengeChapterProgressDto that ProgressOf finds or creates in the account's
 * ChallengeProgress.
 */
namespace Server;

/// <summary>Challenge chapters beside the old one: how far an account came in them, and what that pays.</summary>
static class Challenges
{
    [Function("gameChallengeGetChapterProgress")]
    static ChallengeChapterProgressResponse Get(Account account, ChallengeChapterProgressRequest asked) =>
        Find(account, asked.chapterId) is { } chapter
            ? new()
            {
                ok = true,
                unlocked = chapter.unlockCondition.IsMet(account),
                progress = ProgressOf(account, chapter),
            }
            : new();

    [Function("gameChallengeClaimChapterReward", "claimId", Again = nameof(TellAgain))]
    static ChallengeChapterClaimResponse Claim(Account account, ChallengeChapterClaimRequest asked)
    {
        var answer = new ChallengeChapterClaimResponse
        {
            claimId = asked.claimId,
            rewardKind = EventRewards.Nothing,
            grantedRewards = [],
        };
        if (Find(account, asked.chapterId) is not { } chapter)
            return answer;
        ChallengeChapterProgressDto progress = ProgressOf(account, chapter);
        answer.unlocked = chapter.unlockCondition.IsMet(account);
        // This is the stored object itself, so the answer also shows what Raise, Pass and Win
        // change in it below.
        answer.progress = progress;
        int total = chapter.segments.Count * ChallengeRules.FloorsOfStage,
            level = asked.challengeLevel;
        // Reported floors are forced into range. With 50 floors in total, a reached floor of 60
        // counts as 50; with 23 reached, a checkpoint of 30 counts as 23. A cleared chapter counts
        // as walked to its end, whatever floors were sent.
        int reached = asked.markCleared ? total : Math.Clamp(asked.reachedFloor1Based, 1, total),
            checkpoint = asked.markCleared ? total : Math.Clamp(asked.clearedCheckpointFloor, 0, reached);
        // The last floor needn't be walked, since he may have fallen on it at once.
        if (
            !answer.unlocked
            || level < 1
            || level > progress.selectedLevel
            || !Journey.Of(account).TryWalk(account, asked.markCleared ? total : reached - 1)
        )
            return answer;
        answer.ok = true;
        Raise(progress, level, reached);
        // Checkpoints come before the clear, so when both pay, grantedRewards holds both and
        // rewardKind ends as ForClear.
        foreach (ChallengeCheckpoint passed in Pass(chapter, progress, level, checkpoint))
            Give(EventRewards.ForCheckpoint, passed.rewards);
        if (asked.markCleared)
            Give(EventRewards.ForClear, Win(chapter, progress, level));
        return answer;

        void Give(string kind, List<StageReward> rewards)
        {
            if (rewards.Count > 0)
                answer.rewardKind = kind;
            foreach (StageReward reward in rewards)
                answer.grantedRewards.Add(EventRewards.Give(account, reward.itemType, reward.amount));
        }
    }

    /// <returns>What that pays.</returns>
    static List<StageReward> Win(ChallengeChapter chapter, ChallengeChapterProgressDto progress, int level)
    {
        // This must be read before the highest level is raised. If level 3 was the highest and 4
        // is won, it is a first clear: the highest becomes 4 and the selected level 5, unless the
        // chapter ends at 4.
        bool isFirst = level > progress.highestClearedLevel;
        progress.highestClearedLevel = Math.Max(progress.highestClearedLevel, level);
        progress.selectedLevel = Math.Min(chapter.maxChallengeLevel, progress.highestClearedLevel + 1);
        if (isFirst)
            return chapter.firstClearRewardsPerLevel;
        // A repeat pays from this level up and nothing below it.
        return level >= chapter.repeatRewardChallengeLevel ? chapter.repeatClearRewards : [];
    }

    static void Raise(ChallengeChapterProgressDto progress, int level, int floor)
    {
        List<ChallengeChapterBestFloorDto> all = progress.bestFloors!; // ProgressOf makes both lists.
        ChallengeChapterBestFloorDto? best = all.Find(one => one.challengeLevel == level);
        if (best is null)
        {
            best = new() { challengeLevel = level };
            all.Add(best);
        }
        // A worse run at the same level leaves the best floor as it was.
        best.bestFloor1Based = Math.Max(best.bestFloor1Based, floor);
    }

    /// <summary>
    /// The checkpoints up to that floor which nobody was paid for yet. From now on they count as paid.
    /// </summary>
    static List<ChallengeCheckpoint> Pass(
        ChallengeChapter chapter,
        ChallengeChapterProgressDto progress,
        int level,
        int floor
    )
    {
        List<ChallengeChapterCheckpointClaimDto> all = progress.checkpointClaims!; // ProgressOf makes both lists.
        ChallengeChapterCheckpointClaimDto? claimed = all.Find(one => one.challengeLevel == level);
        if (claimed is null)
        {
            claimed = new() { challengeLevel = level };
            all.Add(claimed);
        }
        int paidUpTo = claimed.claimedThroughFloor;
        claimed.claimedThroughFloor = Math.Max(paidUpTo, floor);
        // If floor 10 was paid and 25 is reported, then of checkpoints at 10, 20 and 30 only the
        // one at 20 is returned. Reporting 25 again returns none, since claimedThroughFloor is 25
        // by then.
        return chapter.checkpoints.FindAll(one => one.floor > paidUpTo && one.floor <= floor);
    }

    /// <summary>A repeated answer tells the progress as it is now.</summary>
    static ChallengeChapterClaimResponse TellAgain(Account account, ChallengeChapterClaimResponse first)
    {
        // Only the progress is replaced. The rewards listed in the first answer stay, and none are
        // given again.
        if (first.progress is { } told && Find(account, told.chapterId) is { } chapter)
            first.progress = ProgressOf(account, chapter);
        return first;
    }

    static ChallengeChapter? Find(Account account, string id) =>
        account.Content.All<ChallengeChapter>().FirstOrDefault(chapter => chapter.chapterId == id);

    /// <summary>
    /// Adds an entry at first use, so even Get leaves one in the account. Claim changes the
    /// returned object in place, which is how its changes reach the account.
    /// </summary>
    static ChallengeChapterProgressDto ProgressOf(Account account, ChallengeChapter chapter)
    {
        List<ChallengeChapterProgressDto> all = account.Get<ChallengeProgress>().chapters;
        ChallengeChapterProgressDto? progress = all.Find(one => one.chapterId == chapter.chapterId);
        if (progress is null)
        {
            progress = new()
            {
                chapterId = chapter.chapterId,
                bestFloors = [],
                checkpointClaims = [],
            };
            all.Add(progress);
        }
        return progress;
    }
}

/// <summary>
/// Holds one entry for each chapter that was asked about, since ProgressOf adds one only if its id
/// is missing.
/// </summary>
sealed class ChallengeProgress
{
    public List<ChallengeChapterProgressDto> chapters = [];
}

/// <summary>A chapter, as far as the server counts with it. The game reads more from the same file.</summary>
[Folder("modes/challenges")]
public sealed class ChallengeChapter : ContentRecord
{
    public string chapterId = "";
    public List<ChallengeSegment> segments = [];
    public int maxChallengeLevel = ChallengeRules.Levels;
    public ModeUnlock unlockCondition = new();
    public List<ChallengeCheckpoint> checkpoints = [];
    public List<StageReward> firstClearRewardsPerLevel = [];
    /// <summary>
    /// If the content sets no value, repeats pay only from level ChallengeRules.Levels up.
    /// </summary>
    public int repeatRewardChallengeLevel = ChallengeRules.Levels;
    public List<StageReward> repeatClearRewards = [];
}

/// <summary>The server only counts them.</summary>
public sealed class ChallengeSegment;

public sealed class ChallengeCheckpoint
{
    public int floor = 10;
    public List<StageReward> rewards = [];
}
