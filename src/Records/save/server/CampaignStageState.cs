/// <summary>One stage of the campaign at one difficulty.</summary>
public sealed class CampaignStageState
{
    public string chapterId = "";
    public CampaignDifficulty difficulty;
    public int stageIndex;
    public int maxStars;

    /// <summary>Bit i is set once objective i was met.</summary>
    public int completedObjectiveMask;
    public bool firstClearRewardClaimed;
    public int bossKillCount;
}
