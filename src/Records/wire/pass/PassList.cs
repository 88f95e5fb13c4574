/// <summary>The passes that run now.</summary>
public sealed class PassListRequest
{
    public string appVersion = "";
}

public sealed class PassListResponse
{
    public bool ok;
    public List<PassItemFb> seasons = [];
}

public sealed class PassItemFb
{
    public string passId = "";
    public PassSeasonFb season = new();
    public PassProgressFb progress = new();
}

/// <summary>What a season's pass is for everybody.</summary>
public sealed class PassSeasonFb
{
    public string titleStringId = "",
        seasonStringId = "",
        campaignChapterId = "",
        thumbnailKey = "";

    /// <summary>Empty for a pass that never ends.</summary>
    public string startDate = "",
        endDate = "";
    public int maxLevel;
    public string progressionMode = "";

    /// <summary>Opens the right side; empty where nothing is sold.</summary>
    public string iapProductId = "";
    public List<PassTierFb> tiers = [];
}

public sealed class PassTierFb
{
    public int level,
        xpRequired;
    public List<PassRewardFb> free = [],
        premium = [];
}

public sealed class PassRewardFb
{
    public string id = "";
    public int count;
}

public sealed class PassProgressFb
{
    public int currentLevel,
        currentExp;
    public bool hasPremium;
    public List<int> claimedFreeRewards = [],
        claimedPremiumRewards = [];

    /// <summary>How many pieces had been drawn when the pass began, and how many since.</summary>
    public int equipmentDrawBaseline,
        equipmentDrawCount;
}
