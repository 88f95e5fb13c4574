using Engine;

/// <summary>A chapter of the challenge, as the player enters it.</summary>
abstract record ChallengeEntry
{
    public abstract string Id { get; }
    public abstract int HighestOpenLevel { get; }

    /// <summary>How far the player has come. Its window in the list of modes says it.</summary>
    public string BestLine =>
        BestFloorOn(HighestOpenLevel) is > 0 and var floor
            ? Game.Of<Texts>().Format("modes.level_and_floor", HighestOpenLevel, floor)
            : Game.Of<Texts>().Format("modes.level", HighestOpenLevel);

    /// <summary>The first chapter, and the others that are open, in their order.</summary>
    public static List<ChallengeEntry> AllOpen() =>
        [
            new FirstChallenge(),
            .. Game.Of<Content>()
                .All<ChallengeChapterDefinition>()
                .Where(static chapter => ModeUnlocks.IsMet(chapter.UnlockCondition))
                .OrderBy(static chapter => ChallengeChapterTitleUi.GetChapterNumber(chapter.chapterId))
                .Select(static chapter => new LaterChallenge(chapter)),
        ];

    /// <summary>Asks the server how far the player came, if it doesn't tell that at each start.</summary>
    public virtual Task ReadProgress() => Task.CompletedTask;

    /// <summary>The highest floor that the player ever reached on a level; 0 for none.</summary>
    public abstract int BestFloorOn(int level);

    /// <summary>One for each checkpoint, in the order of the floors.</summary>
    public abstract IReadOnlyList<ModeRewards.Line> RewardsOn(int level);

    /// <summary>
    /// Lays out a new run. An interrupted challenge is given up only now, when the new one can begin. False for a
    /// chapter that can't be played.
    /// </summary>
    public bool LayOut()
    {
        if (!TryChooseStages())
            return false;
        GameManager.Instance.AbandonClassicContinueForNewEntry();
        return true;
    }

    protected abstract bool TryChooseStages();
}
