using Engine;

/// <summary>
/// A chapter of the challenge, as the player enters it. The first chapter is older than the others: it has no
/// definition, and the save itself knows how far the player came there.
/// </summary>
/// <param name="Definition">Null for the first chapter.</param>
sealed record ChallengeEntry(ChallengeChapterDefinition? Definition)
{
    public string Id => Definition?.chapterId ?? ChallengeChapterRuntime.LegacyChapterId;

    public int HighestOpenLevel =>
        Definition is { } chapter
            ? Math.Min(
                ChallengeChapterProgressService.GetSelectedLevel(chapter.chapterId, chapter.MaxChallengeLevel),
                chapter.MaxChallengeLevel
            )
            : EventModeData.GetUnlockedModeLevel(GameModeType.Classic);

    /// <summary>The first chapter, and the others that are open, in their order.</summary>
    public static List<ChallengeEntry> AllOpen() =>
        [
            new(Definition: null),
            .. Game.Of<Content>()
                .All<ChallengeChapterDefinition>()
                .Where(ChallengeChapterUnlockEvaluator.IsUnlocked)
                .OrderBy(static chapter => ChallengeChapterTitleUi.GetChapterNumber(chapter.chapterId))
                .Select(static chapter => new ChallengeEntry(chapter)),
        ];

    /// <summary>The highest floor that the player ever reached on a level; 0 for none.</summary>
    public int BestFloorOn(int level) =>
        Definition is { } chapter
            ? ChallengeChapterProgressService.GetBestFloor(chapter.chapterId, level, chapter.TotalFloors)
            : SaveLoadDataManager.Instance.BestFloors.OfChallenge(level);

    /// <summary>The player has taken the rewards of a level up to this floor; 0 for none.</summary>
    public int ClaimedThroughOn(int level) =>
        Definition is { } chapter
            ? ChallengeChapterProgressService.GetClaimedThrough(chapter.chapterId, level, chapter.TotalFloors)
            : SaveLoadDataManager.Instance.BestFloors.PaidThrough(level);

    public List<ModeRewards.Line> RewardsOn(int level)
    {
        int claimed = ClaimedThroughOn(level);
        if (Definition is null)
            return
            [
                .. UserCurrencyManager.Rules.classicCheckpoints.Select(checkpoint => new ModeRewards.Line(
                    ItemIDType.StarGem,
                    checkpoint.starGems,
                    checkpoint.floor,
                    checkpoint.floor <= claimed
                )),
            ];
        return
        [
            .. Definition
                .Checkpoints.Where(static checkpoint => checkpoint.Rewards.Count > 0)
                .Select(checkpoint => new ModeRewards.Line(
                    checkpoint.Rewards[0].itemType,
                    checkpoint.Rewards[0].amount,
                    checkpoint.Floor,
                    checkpoint.Floor <= claimed
                )),
        ];
    }

    /// <summary>Lays out the stages of a new run. False for a chapter that can't be played.</summary>
    public bool TryPrepareRun()
    {
        ClassicSegments segments = StageManager.Instance.Segments;
        if (Definition is null)
        {
            segments.Prepare(forceReset: true);
            return true;
        }
        if (Definition.TryValidateForEntry(out string mistake))
            return segments.Prepare(Definition, forceReset: true);
        Log.Warning("[ChallengeChapter] the chapter can't be played: " + mistake);
        return false;
    }
}
