namespace OutGame.Backend;

/// <summary>
/// What the first kinds of messages carry; later ones have their payload in their own class. All of it is stored, so
/// the names and the order of the fields must stay.
/// </summary>
public static partial class DurableOutboundQueue
{
    public sealed class RunRecordDeathPayload
    {
        public string runId = "";
        public bool bossDefeated;
        public bool claimReward;
        public int stageIndex;
        public int clearedFloors;
        public int rewardMultiplier;
        public float rewardScale = 1;
    }

    public sealed class CampaignRecordDeathPayload
    {
        public string runId = "";
        public bool bossDefeated;
        public CampaignStageRoute route = new();

        /// <summary>Counted from 1.</summary>
        public int rewardStageOrder;
        public int stageTotalFloors;
        public int clearedFloors;
        public int rewardMultiplier;
        public float rewardScale = 1;
    }

    public sealed class RunRecordClearPayload
    {
        public string runId = "";
        public int stageIndex;
    }

    public sealed class ProgressChapterClearPayload
    {
        public string runId = "";
        public int chapterIndex;
    }

    public sealed class RunConfirmClearPayload
    {
        public string runId = "";
        public bool bossDefeated;
        public int clearedStageIndex;

        /// <summary>
        /// Whether to call the newer function, whose answer also tells the reward and everything else that changed.
        /// </summary>
        public bool useV2;
        public bool claimReward;
        public int rewardMultiplier = 1;

        /// <summary>Read by <see cref="RouteInKey.StageOf"/>, since older releases left it out.</summary>
        public CampaignStageRoute? route;

        /// <summary>What the stars depend on. Read by <see cref="RouteInKey.MeasuredOf"/>.</summary>
        public CampaignStageClearMetrics? metrics;
    }

    /// <summary>Stored by older releases, which paid for a special mode this way.</summary>
    public sealed class RunBeginEventAttemptPayload
    {
        public string attemptId = "";
        public string mode = "";
        public int level;
        public int rewardMultiplier;
        public string entryCostType = "";
        public int entryCostAmount;
    }

    public sealed class WalletMutateCurrencyPayload
    {
        public string currency = "";
        public int delta;
        public string reason = "";
    }

    public sealed class WalletMutatePersistentCurrencyPayload
    {
        public string field = "";
        public int delta;
        public string reason = "";
    }

    public sealed class WalletSpendSatietyPayload
    {
        /// <summary>
        /// 1 if this device has named the run; 0 in items of older releases, when the server did that.
        /// </summary>
        public int clientRunSessionVersion;
        public int amount;
        public int selectedCharacterType;

        /// <summary>The payment is for a special mode and opens no run.</summary>
        public bool suppressRunIdAssignment;
        public int normalStageIndex = -1;
        public string clientRunId = "";
        public long clientRunSeed;
        public long clientKarmaRngSeed;
        public int rewardMultiplier = 1;
        public float rewardScale = 1;

        /// <inheritdoc cref="RunConfirmClearPayload.route"/>
        public CampaignStageRoute? route;
    }

    public sealed class WalletAddSatietyPayload
    {
        public int amount;
        public string source = "";
    }

    public sealed class WalletKeyMutationPayload
    {
        public string keyType = "";
        public int amount;
        public string source = "";
    }

    public sealed class InventoryGrantPayload
    {
        public string itemId = "";
        public int amount;
        public string reason = "";
    }

    public sealed class BlessSetUnlockPayload
    {
        public int blessItemId;
    }

    public sealed class AstraUpgradeStatPayload
    {
        public string statType = "";
    }

    public sealed class RunSubmitSessionReportPayload
    {
        /// <summary>
        /// The whole request in items of older releases. Newer items leave it empty, and
        /// <see cref="RunSessionReportBuffer"/> keeps the report.
        /// </summary>
        public string requestJson = "";
    }

    public sealed class CampaignClaimStarRewardsPayload
    {
        public List<string> rewardIds = [];
        public List<QuestRewardEntryFb> previewRewards = [];
    }

    public sealed class HeroDictionaryClaimPayload
    {
        public string achievementId = "";
    }

    public sealed class QuestClaimMilestonePayload
    {
        public string dailyId = "";
        public List<QuestRewardEntryFb> previewRewards = [];
        public List<QuestProgressSyncEntryFb> progressEntries = [];
    }

    public sealed class QuestClaimSinglePayload
    {
        public string dailyId = "";
        public string questId = "";
        public List<QuestRewardEntryFb> previewRewards = [];
        public List<QuestProgressSyncEntryFb> progressEntries = [];
    }

    public sealed class QuestClaimAllPayload
    {
        public string dailyId = "";
        public int signature;
        public List<QuestRewardEntryFb> previewRewards = [];
        public List<QuestProgressSyncEntryFb> progressEntries = [];
    }

    public sealed class MailClaimSinglePayload
    {
        public string mailId = "";
        public List<QuestRewardEntryFb> previewRewards = [];
    }

    public sealed class PassClaimAllPayload
    {
        public string passId = "";
        public List<QuestRewardEntryFb> previewRewards = [];
    }

    public sealed class AchievementClaimPayload
    {
        /// <summary>Empty for all tiers.</summary>
        public string achievementId = "";
        public int tierOrder;
        public string catalogId = "";
        public List<QuestRewardEntryFb> previewRewards = [];
    }

    public sealed class MembershipClaimStarGemPayload
    {
        public List<QuestRewardEntryFb> previewRewards = [];
    }

    public sealed class SweepTicketPackageDailySupplyPayload
    {
        public List<QuestRewardEntryFb> previewRewards = [];
    }

    public sealed class DailyGiftClaimPayload
    {
        public string seasonId = "";
        public int day;

        /// <inheritdoc cref="DailyClaimRequest.takenOn"/>
        public string takenOn = "";
    }

    public sealed class StoneHiddenMineSpendPickaxePayload
    {
        public int amount;
    }

    public sealed class StoneHiddenMineClearFloorPayload
    {
        public int expectedFloor;
    }

    public sealed class StoneAddPayload
    {
        public int itemId;
        public int rarity;
        public List<StoneSubOptionEntryFb> subOptions = [];
    }

    public sealed class BorderBlockadeResultPayload
    {
        public string eventId = "";

        /// <summary>The account's channel when the raid ended.</summary>
        public string releaseChannel = "";
        public BorderBlockadeSubmitRunRequest request = new();
    }
}

/// <summary>Only the first four fields are sent. The others let screens show the result before the answer.</summary>
public sealed class ShopExecuteExchangePayload
{
    public string exchangeId = "";
    public string pageId = "";
    public string currencyAccountId = "";
    public int quantity;
    public string costItemKey = "";
    public int totalCost;
    public string rewardItemKey = "";
    public int totalReward;
    public int costItemIdType;
    public int rewardItemIdType;
}
