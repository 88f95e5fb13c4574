/// <summary>How far the account came in the campaign, and what its stages give stars for.</summary>
public sealed class CampaignGetProgressResponse
{
    public bool ok;
    public CampaignProgressData? campaignProgress;
    public CampaignStageObjectiveCatalog? objectiveCatalog;

    /// <summary>Whether progress from the time before the campaign has just been taken over.</summary>
    public bool migratedThisRequest;

    /// <summary>Whether that progress will be taken over later, once a run from that time has ended.</summary>
    public bool migrationDeferredForActiveLegacyRun;
    public string etag = "";
}

public sealed class CampaignStageObjectiveCatalog
{
    public string version = "";
    public List<CampaignStageObjectiveRule> defaultObjectives = [];

    /// <summary>For stages that have objectives of their own.</summary>
    public List<CampaignStageObjectiveOverride> stageOverrides = [];
}

public sealed class CampaignStageObjectiveOverride
{
    public CampaignStageRoute? route;
    public List<CampaignStageObjectiveRule> objectives = [];
}

public sealed class CampaignStageObjectiveRule
{
    /// <summary>A value of <see cref="CampaignStageObjectiveType"/>.</summary>
    public int type;
    public int intValue;
}
