namespace Server;

/// <summary>
/// The challenge chapters: the account's progress in them, and its rewards. The older classic challenge is a special
/// mode of its own, see <see cref="EventRewards"/>.
/// </summary>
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

    /// <summary>
    /// A run may go on after its claim, for example on another device. Then it claims more by the same id, and is paid
    /// for what is new.
    /// </summary>
    [Function(
        "gameChallengeClaimChapterReward",
        "claimId",
        "markCleared",
        "clearedCheckpointFloor",
        Again = nameof(TellAgain)
    )]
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
        answer.progress = progress;
        int total = chapter.segments.Count * ChallengeRules.FloorsOfStage,
            level = asked.challengeLevel;
        int reached = asked.markCleared ? total : Math.Clamp(asked.reachedFloor1Based, 1, total),
            checkpoint = asked.markCleared ? total : Math.Clamp(asked.clearedCheckpointFloor, 0, reached);
        bool isOpen = answer.unlocked && level >= 1 && level <= progress.selectedLevel;
        // A defeated player may have fallen right at the start of the last floor, so no time is needed for that one.
        int walked = asked.markCleared ? total : reached - 1;
        if (!isOpen || !Journey.Of(account).TryWalk(account, walked))
            return answer;
        answer.ok = true;
        Raise(progress, level, reached);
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

    /// <summary>Records a cleared level, and opens the next one.</summary>
    /// <returns>The rewards for it.</returns>
    static List<StageReward> Win(ChallengeChapter chapter, ChallengeChapterProgressDto progress, int level)
    {
        bool isFirst = level > progress.highestClearedLevel;
        progress.highestClearedLevel = Math.Max(progress.highestClearedLevel, level);
        progress.selectedLevel = Math.Min(chapter.maxChallengeLevel, progress.highestClearedLevel + 1);
        if (isFirst)
            return chapter.firstClearRewardsPerLevel;
        return level >= chapter.repeatRewardChallengeLevel ? chapter.repeatClearRewards : [];
    }

    /// <summary>Records the highest floor that was reached on a level.</summary>
    static void Raise(ChallengeChapterProgressDto progress, int level, int floor)
    {
        List<ChallengeChapterBestFloorDto> all = progress.bestFloors!; // ProgressOf makes both lists.
        ChallengeChapterBestFloorDto? best = all.Find(one => one.challengeLevel == level);
        if (best is null)
        {
            best = new() { challengeLevel = level };
            all.Add(best);
        }
        best.bestFloor1Based = Math.Max(best.bestFloor1Based, floor);
    }

    /// <summary>The checkpoints up to this floor that haven't been paid yet. From now on they count as paid.</summary>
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
        return chapter.checkpoints.FindAll(one => one.floor > paidUpTo && one.floor <= floor);
    }

    /// <summary>Fills the current progress into a repeated answer.</summary>
    static ChallengeChapterClaimResponse TellAgain(Account account, ChallengeChapterClaimResponse first)
    {
        // Only accepted claims are repeated, and those have their progress.
        if (Find(account, first.progress!.chapterId) is { } chapter)
            first.progress = ProgressOf(account, chapter);
        return first;
    }

    static ChallengeChapter? Find(Account account, string id) =>
        account.Content.All<ChallengeChapter>().FirstOrDefault(chapter => chapter.chapterId == id);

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

sealed class ChallengeProgress
{
    public List<ChallengeChapterProgressDto> chapters = [];
}

/// <summary>The part of a chapter that the server needs. The game reads more from the same file.</summary>
[Folder("modes/challenges")]
public sealed class ChallengeChapter : ContentRecord
{
    public string chapterId = "";
    public List<ChallengeSegment> segments = [];
    public int maxChallengeLevel = ChallengeRules.Levels;
    public ModeUnlock unlockCondition = new();
    public List<ChallengeCheckpoint> checkpoints = [];
    public List<StageReward> firstClearRewardsPerLevel = [];
    public int repeatRewardChallengeLevel = ChallengeRules.Levels;
    public List<StageReward> repeatClearRewards = [];
}

/// <summary>The server only needs their number.</summary>
public sealed class ChallengeSegment;

public sealed class ChallengeCheckpoint
{
    public int floor = 10;
    public List<StageReward> rewards = [];
}
