/*
 * Carries the achievement state as plain public fields, without logic of its own. The lists in
 * AchievementStateDto meet through their keys: definitions, tier states and claim states share
 * achievementId, while progress goes by triggerType. Each list is null until somebody fills it, so
 * a reader must reckon with null as well as with an empty list.
 */
namespace OutGame.Backend;

public static partial class BackendCompatibilityDtos
{
    /// <summary>All achievements, and how far the account is with them.</summary>
    public sealed class AchievementStateDto
    {
        public bool ok;
        public string? error;
        public string? catalogId;
        public List<AchievementDefinitionDto>? definitionEntries;
        public List<AchievementProgressEntryDto>? progressEntries;
        public List<AchievementTierStateDto>? tierStates;
        public List<AchievementClaimStateDto>? claimStates;
        public List<AchievementGrantedRewardDto>? grantedRewards;
        public long lastSyncedAtTicks;
        public int achievementScore;
        public int achievementNameplateTier;
        public bool idempotent;
    }

    public sealed class AchievementDefinitionDto
    {
        public string? achievementId;
        public int triggerType;
        public string? title;
        public string? description;
        public string? iconKey;
        public bool isHidden;
        public int sortOrder;
        public List<AchievementTierDefinitionDto>? tiers;
    }

    /// <summary>
    /// Names no achievement itself: it belongs to the definition whose tiers list holds it. A claim
    /// state needs both achievementId and tierOrder to point here.
    /// </summary>
    public sealed class AchievementTierDefinitionDto
    {
        public int tierOrder;
        public int targetValue;
        public string? rewardKey;
        public int rewardAmount;
        public string? rewardParam;
        public string? title;
        public string? description;
    }

    /// <summary>
    /// Counts for a trigger, not for an achievement: two definitions with the same triggerType
    /// share one entry, so a change to its progress concerns both.
    /// </summary>
    public sealed class AchievementProgressEntryDto
    {
        public int triggerType;
        public int progress;
    }

    public sealed class AchievementTierStateDto
    {
        public string? achievementId;
        public int completedTier;
        public long lastCompletedAtTicks;
    }

    public sealed class AchievementClaimStateDto
    {
        public string? achievementId;
        public int tierOrder;
        public long claimedAtTicks;
    }

    public sealed class AchievementGrantedRewardDto
    {
        public string? rewardKey;
        public int amount;
        public string? channel;
        /// <summary>How many there are now; -1 when it isn't told.</summary>
        public int finalCount = -1;
    }
}
