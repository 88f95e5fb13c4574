/// <content>The records that screens get. Each screen has copies of its own.</content>
public static partial class PassService
{
    /// <summary>
    /// What is known of each pass. <see cref="PassAnswers"/> fills these fields by their names, and
    /// <see cref="PassReads"/> hands them on to the list and to the save.
    /// </summary>
    public abstract class BattlePass
    {
        public string passId = "",
            title = "",
            titleStringId = "",
            seasonStringId = "",
            campaignChapterId = "",
            thumbnailKey = "";

        /// <summary>When the pass ends, as ISO 8601 in UTC. Empty for a pass that never ends.</summary>
        public string endDate = "";
        public int currentLevel;

        /// <summary>The highest level; 0 when the server doesn't tell it.</summary>
        public int maxLevel;

        /// <summary>How many points the player has, or how many floors of the mine.</summary>
        public int currentPassXp;
        public bool premiumPurchased;
        public int freeClaimedLevel,
            premiumClaimedLevel;

        /// <summary>What brings the levels: one of <see cref="PassMode"/>.</summary>
        public string progressionMode = "";
        public string iapProductId = "";
        public int equipmentDrawBaseline,
            equipmentDrawCount;
        public bool hasEquipmentDrawBaseline;
    }

    /// <summary>A pass in the list.</summary>
    public sealed class BattlePassListEntry : BattlePass
    {
        /// <summary>Whole days until the end; -1 without one.</summary>
        public int remainingDays = -1;
        public int reachedLevelForClaim;
        public bool hasClaimableReward;
    }

    /// <summary>A pass with its levels.</summary>
    public sealed class BattlePassDetail : BattlePass
    {
        public string startDate = "";
        public int premiumPrice;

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
