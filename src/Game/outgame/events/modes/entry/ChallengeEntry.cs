using Engine;

/// <summary>A chapter of the challenge, as the player enters it.</summary>
abstract record ChallengeEntry
{
    public abstract string Id { get; }
    public abstract int HighestOpenLevel { get; }

    /// <summary>The first chapter, and the others that are open, in their order.</summary>
    public static List<ChallengeEntry> AllOpen() =>
        [
            new FirstChallenge(),
            .. Game.Of<Content>()
                .All<ChallengeChapterDefinition>()
                .Where(ChallengeChapterUnlockEvaluator.IsUnlocked)
                .OrderBy(static chapter => ChallengeChapterTitleUi.GetChapterNumber(chapter.chapterId))
                .Select(static chapter => new LaterChallenge(chapter)),
        ];

    /// <summary>Asks the server how far the player came, if it doesn't tell that at each start.</summary>
    public virtual Task ReadProgress() => Task.CompletedTask;

    /// <summary>The highest floor that the player ever reached on a level; 0 for none.</summary>
    public abstract int BestFloorOn(int level);

    /// <summary>The player has taken the rewards of a level up to this floor; 0 for none.</summary>
    public abstract int ClaimedThroughOn(int level);

    public abstract IReadOnlyList<ModeRewards.Line> RewardsOn(int level);

    /// <summary>Lays out the stages of a new run. False for a chapter that can't be played.</summary>
    public abstract bool TryPrepareRun();
}
