/// <content>
/// The records that screens get. Each screen has copies of its own. What a pass in the list, or the one in the save,
/// has under the same name as <see cref="BattlePassDetail"/> is filled from there.
/// </content>
public static partial class PassService
{
    /// <summary>A pass in the list.</summary>
    public sealed class BattlePassListEntry
    {
        public string passId = "",
            title = "",
            titleStringId = "",
            seasonStringId = "",
            campaignChapterId = "",
            thumbnailKey = "";
        public int currentLevel;

        /// <summary>The highest level; 0 when the server doesn't tell it.</summary>
        public int maxLevel;

        /// <summary>When the pass ends, as ISO 8601 in UTC. Empty for a pass that never ends.</summary>
        public string endDate = "";

        /// <summary>Whole days until the end; -1 without one.</summary>
        public int remainingDays = -1;

        /// <summary>How many points the player has, or how many floors of the mine.</summary>
        public int currentPassXp;
        public bool premiumPurchased;
        public int freeClaimedLevel,
            premiumClaimedLevel;
        public int reachedLevelForClaim;
        public bool hasClaimableReward;

        /// <summary>What brings the levels: one of <see cref="PassMode"/>.</summary>
        public string progressionMode = "";
        public string iapProductId = "";
        public int equipmentDrawBaseline,
            equipmentDrawCount;
        public bool hasEquipmentDrawBaseline;
    }

    /// <summary>A pass with its levels.</summary>
    public sealed class BattlePassDetail
    {
        public string passId = "",
            title = "",
            titleStringId = "",
            seasonStringId = "",
            campaignChapterId = "",
            thumbnailKey = "",
            startDate = "",
            endDate = "";
        public int maxLevel,
            currentLevel,
            premiumPrice,
            currentPassXp;
        public bool premiumPurchased;
        public int premiumClaimedLevel,
            freeClaimedLevel;
        public string progressionMode = "",
            iapProductId = "";
        public int equipmentDrawBaseline,
            equipmentDrawCount;
        public bool hasEquipmentDrawBaseline;

        /// <summary>The levels, from the first to the last.</summary>
        public List<BattlePassTierEntry> tiers = [];
    }

    /// <summary>One level of a pass.</summary>
    public sealed class BattlePassTierEntry
    {
        public int tier;

        /// <summary>What this level asks for after the level before; 0 when the server doesn't tell it.</summary>
        public int xpRequired;
        public List<BattlePassTierReward> freeRewards = [],
            premiumRewards = [];
    }

    public sealed class BattlePassTierReward
    {
        public string type = "";
        public int amount;
    }

    /// <summary>The levels up to which the player has claimed rewards.</summary>
    public sealed class PendingPassClaimState
    {
        public int freeClaimedLevel,
            premiumClaimedLevel;
    }
}
