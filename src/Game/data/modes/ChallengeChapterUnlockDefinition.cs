/// <summary>Which stage of the campaign must be cleared first.</summary>
public sealed class ChallengeChapterUnlockDefinition
{
    public string campaignChapterId = "";

    /// <summary>Counted from 1.</summary>
    public int requiredNormalStageNumber = 1;

    public string CampaignChapterId => campaignChapterId;
    public int RequiredNormalStageNumber => Math.Max(1, requiredNormalStageNumber);
}
