namespace OutGame.Backend;

/// <summary>
/// What an item of the queue tells the server. <see cref="Messages"/> leads to the class of each kind. The numbers are
/// stored, so they must stay.
/// </summary>
public enum QueueItemType
{
    RunRecordDeath = 0,
    RunRecordClear = 1,
    ProgressRecordChapterClear = 2,
    RunConfirmClear = 3,
    WalletMutateCurrency = 4,
    WalletSpendSatiety = 5,
    WalletAddSatiety = 6,
    WalletSpendKey = 7,
    WalletAddKey = 8,
    WalletUseReviveAd = 9,
    InventoryGrantItems = 10,
    BlessSetUnlock = 11,
    AstraUpgradeStat = 12,
    RunBeginEventAttempt = 13,
    QuestClaimMilestone = 14,
    QuestClaimSingle = 15,
    QuestClaimAll = 16,
    MailClaimSingle = 17,
    PassClaimAll = 18,
    AchievementClaim = 19,
    MembershipClaimStarGem = 20,
    DailyGiftClaim = 21,
    WalletMutatePersistentCurrency = 22,
    ShopExecuteExchange = 23,
    RunSubmitSessionReport = 24,
    CampaignClaimStarRewards = 25,
    CampaignRecordDeath = 26,
    SweepTicketClaimPackageDailySupply = 27,
    StoneHiddenMineSpendPickaxe = 28,
    StoneHiddenMineClearFloor = 29,
    StoneAdd = 30,
    HeroDictionaryClaim = 31,
    BorderBlockadeSubmitRun = 32,
}
