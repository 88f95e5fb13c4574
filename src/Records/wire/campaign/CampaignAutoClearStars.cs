/// <summary>Gives a strong player the stars of stages that are no challenge any more.</summary>
public sealed class CampaignAutoClearStarsRequest
{
    public string idempotencyKey = "";
    public int playerCombatPower;
    public List<CampaignAutoClearCandidate> candidates = [];
}

public sealed class CampaignAutoClearCandidate
{
    public CampaignStageRoute? route;
    public int recommendedCombatPower;
    /// <summary>
    /// A new candidate starts at 4, so a sender that wants another ratio for a stage must set it
    /// itself.
    /// </summary>
    public float requiredCombatPowerRatio = 4;
}

public sealed class CampaignAutoClearStarsResponse
{
    public bool ok;
    public string error = "";
    public CampaignProgressData? campaignProgress;
    /// <summary>
    /// Null until filled, unlike the candidates of the request, so a reader must check both route
    /// lists before walking them.
    /// </summary>
    public List<CampaignStageRoute>? upgradedRoutes;
    public List<CampaignStageRoute>? skippedRoutes;
    public int upgradedCount;
    public int unchangedCount;
    public int skippedCount;
    public string etag = "";
    public bool idempotent;
}
