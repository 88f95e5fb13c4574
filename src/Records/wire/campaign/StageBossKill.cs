/// <summary>The boss of a run's stage was defeated.</summary>
public sealed class StageBossKillRequest
{
    public string runId = "";
}

public sealed class StageBossKillResponse
{
    public bool ok;
    public bool idempotent;

    /// <summary>Of all stages; null when the answer has none.</summary>
    public List<StageBossKillCount>? counts;
    public List<int>? unlockedBlessingItemIds;
    public List<int>? newlyUnlockedBlessingItemIds;
}

public sealed class StageBossKillCount
{
    public string chapterId = "";
    public CampaignDifficulty difficulty;
    public int stageIndex;
    public int bossKillCount;
}
