/// <summary>
/// A chapter that was added to the classic challenge, whose first chapter has no such record. It is a row of stages,
/// usually each with a boss.
/// </summary>
[Folder("modes/challenges")]
public sealed partial class ChallengeChapterDefinition : ContentRecord
{
    public string chapterId = "";
    public string displayNameKey = "";
    public List<ChallengeChapterSegmentDefinition> segments = [];
    public int maxChallengeLevel = ChallengeRules.Levels;
    public ChallengeChapterUnlockDefinition? unlockCondition = new();
    public EventModeLevelTableAsset? levelTable;
    public List<ChallengeChapterCheckpointDefinition> checkpoints = [];

    // The server reads these, and pays them.
    public List<StageClearRewardEntry> firstClearRewardsPerLevel = [];
    public int repeatRewardChallengeLevel = ChallengeRules.Levels;
    public List<StageClearRewardEntry> repeatClearRewards = [];

    // Nothing reads these yet: all chapters are alike in them.
    public int continueLimit = 3;
    public bool checkpointRewardsAreRetroactive = true;
    public bool checkpointRewardsAreOncePerLevel = true;
    public bool rankingEnabled;
    public bool achievementEnabled;
    public string leaderboardCategory = "";

    public string ChapterId => chapterId;
    public string DisplayNameKey => displayNameKey;
    public IReadOnlyList<ChallengeChapterSegmentDefinition> Segments => segments;
    public int MaxChallengeLevel => Math.Max(1, maxChallengeLevel);
    public ChallengeChapterUnlockDefinition? UnlockCondition => unlockCondition;
    public IReadOnlyList<ChallengeChapterCheckpointDefinition> Checkpoints => checkpoints;

    public int TotalFloors => segments.Sum(segment => segment.FloorCount);

    public bool TryResolveFloor(int globalFloor, out ChallengeChapterFloor floor)
    {
        floor = default;
        if (globalFloor < 1)
            return false;
        int inSegment = globalFloor;
        for (int i = 0; i < segments.Count; i++)
        {
            ChallengeChapterSegmentDefinition segment = segments[i];
            if (inSegment <= segment.FloorCount)
            {
                bool hasBoss = segment.bossOnLastFloor && inSegment == segment.FloorCount;
                floor = new(globalFloor, i, inSegment, segment.stageType, hasBoss);
                return true;
            }
            inSegment -= segment.FloorCount;
        }
        return false;
    }
}
