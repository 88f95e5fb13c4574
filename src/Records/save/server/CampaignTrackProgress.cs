/// <summary>One chapter of the campaign at one difficulty.</summary>
public sealed class CampaignTrackProgress
{
    public string chapterId = "";
    public CampaignDifficulty difficulty;
    public bool unlocked;
    public int highestClearedStageIndex = -1;
}
