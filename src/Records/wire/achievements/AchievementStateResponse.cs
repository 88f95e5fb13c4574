/// <summary>All achievements, as they stand for this account.</summary>
public sealed class AchievementStateResponse
{
    public bool ok;
    public string error = "";
    public string catalogId = "";
    public List<AchievementDefinitionEntryFb> definitionEntries = [];
    public List<AchievementProgressEntryFb> progressEntries = [];
    public List<AchievementTierClaimFb> claimStates = [];
    public long lastSyncedAtTicks;
    public int achievementScore;

    /// <summary>The rank that is shown beside the player's name.</summary>
    public int achievementNameplateTier;
    public bool idempotent;
    public List<AchievementGrantedRewardFb> grantedRewards = [];
}

public sealed class AchievementDefinitionEntryFb
{
    public string achievementId = "";

    /// <summary>A value of <see cref="AchievementTriggerType"/>.</summary>
    public int triggerType;
    public string title = "";
    public string description = "";
    public string iconKey = "";
    public bool isHidden;
    public int sortOrder;
    public List<AchievementTierDefinitionFb> tiers = [];
}

public sealed class AchievementTierDefinitionFb
{
    public int tierOrder;
    public int targetValue;
    public string rewardKey = "";
    public int rewardAmount;
}

public sealed class AchievementTierClaimFb
{
    public string achievementId = "";
    public int tierOrder;

    /// <summary>In milliseconds since 1970.</summary>
    public long claimedAtMs;
}

public sealed class AchievementGrantedRewardFb
{
    public string rewardKey = "";
    public int amount;

    /// <summary>Where it was put, as <see cref="AccountItem.Channel"/> calls it.</summary>
    public string channel = "";

    /// <summary>How many there are now; -1 when the answer doesn't say.</summary>
    public int finalCount = -1;
}
