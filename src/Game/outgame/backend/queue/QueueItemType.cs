/*
 * Names the kind of change that a queue item carries, and ties each kind to a message class by its
 * attribute. In QueueCalls.Tell the value picks the payload class and the method that sends it,
 * and a number without a case there ends as a dead letter. A new kind therefore needs an unused
 * number, or stored items of another kind would be read as the new one.
 */
namespace OutGame.Backend;

/// <summary>
/// What an item of the queue tells the server, and the class that does so. The numbers are stored, so they must stay.
/// </summary>
public enum QueueItemType
{
    [Message<DeathMessage>]
    RunRecordDeath = 0,

    [Message<ClearCountMessage>]
    RunRecordClear = 1,

    [Message<ChapterClearMessage>]
    ProgressRecordChapterClear = 2,

    [Message<ClearMessage>]
    RunConfirmClear = 3,

    [Message<CurrencyMessage>]
    WalletMutateCurrency = 4,

    [Message<RunPaymentMessage>]
    WalletSpendSatiety = 5,

    [Message<SatietyMessage>]
    WalletAddSatiety = 6,

    /// <summary>
    /// Shares its message class with WalletAddKey. QueueItemCheck also treats the two alike, and
    /// corrects the key's name in both before the item is taken.
    /// </summary>
    [Message<KeyMessage>]
    WalletSpendKey = 7,

    [Message<KeyMessage>]
    WalletAddKey = 8,

    [Message<ReviveAdMessage>]
    WalletUseReviveAd = 9,

    [Message<ItemMessage>]
    InventoryGrantItems = 10,

    [Message<BlessingMessage>]
    BlessSetUnlock = 11,

    [Message<AstraMessage>]
    AstraUpgradeStat = 12,

    [Message<FreeEntryMessage>]
    RunBeginEventAttempt = 13,

    [Message<QuestChestMessage>]
    QuestClaimMilestone = 14,

    [Message<QuestMessage>]
    QuestClaimSingle = 15,

    [Message<AllQuestsMessage>]
    QuestClaimAll = 16,

    [Message<MailClaimMessage>]
    MailClaimSingle = 17,

    [Message<PassClaimMessage>]
    PassClaimAll = 18,

    [Message<AchievementMessage>]
    AchievementClaim = 19,

    [Message<GemGiftMessage>]
    MembershipClaimStarGem = 20,

    [Message<DailyGiftMessage>]
    DailyGiftClaim = 21,

    [Message<CollectedMessage>]
    WalletMutatePersistentCurrency = 22,

    [Message<ExchangeMessage>]
    ShopExecuteExchange = 23,

    [Message<RunReportMessage>]
    RunSubmitSessionReport = 24,

    [Message<StarGiftMessage>]
    CampaignClaimStarRewards = 25,

    [Message<CampaignDeathMessage>]
    CampaignRecordDeath = 26,

    [Message<TicketGiftMessage>]
    SweepTicketClaimPackageDailySupply = 27,

    /// <summary>
    /// Like StoneHiddenMineClearFloor, it is sent again after a cancelled call or a refusal for
    /// good, where QueueCalls would give up other kinds.
    /// </summary>
    [Message<PickaxeMessage>]
    StoneHiddenMineSpendPickaxe = 28,

    [Message<MineFloorMessage>]
    StoneHiddenMineClearFloor = 29,

    [Message<StoneMessage>]
    StoneAdd = 30,

    [Message<HeroStoryMessage>]
    HeroDictionaryClaim = 31,

    [Message<RaidMessage>]
    BorderBlockadeSubmitRun = 32,
}
