/// <summary>The difficulty of a campaign chapter.</summary>
public enum CampaignDifficulty
{
    Normal = 0,
    Hard = 1,
}
