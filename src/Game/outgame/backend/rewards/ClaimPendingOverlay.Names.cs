using Engine;
using OutGame.Auth;
using static OutGame.Backend.RewardSettlement;

namespace OutGame.Backend;

/// <summary>
/// Members that nothing in the game uses, but other code may. Each leads to the <see cref="ClaimMessage{T}"/> of its
/// kind.
/// </summary>
public static partial class ClaimPendingOverlay
{
    /// <summary>The server has paid for achievements.</summary>
    public static event Action<List<AchievementGrantedRewardFb>>? OnAchievementGranted
    {
        add => Claims.AchievementGranted += value;
        remove => Claims.AchievementGranted -= value;
    }

    // Whether a claim waits.

    public static bool HasPendingMilestoneForDisplay() =>
        Claims.Has(AuthRuntimeContext.Uid, static item => item.type == QueueItemType.QuestClaimMilestone);

    public static bool HasPendingQuestSingle(string? uid, string dailyId, string questId) =>
        Claims.Has(uid, QueueItemType.QuestClaimSingle, QuestMessage.KeyOf(dailyId, questId));

    public static bool HasPendingQuestAll(string? uid, string dailyId, int signature) =>
        Claims.Has(uid, QueueItemType.QuestClaimAll, AllQuestsMessage.KeyOf(dailyId, signature));

    public static bool HasPendingPassAll(string? uid, string passId, int reachedLevel, int signature) =>
        Claims.Has(uid, QueueItemType.PassClaimAll, PassClaimMessage.KeyOf(passId, reachedLevel, signature));

    public static bool HasPendingAchievementTier(string? uid, string? catalogId, string achievementId, int tierOrder) =>
        Claims.Has(
            uid,
            QueueItemType.AchievementClaim,
            AchievementMessage.KeyOf(AchievementMessage.CatalogOf(catalogId), achievementId, tierOrder)
        );

    public static bool HasPendingMembershipStarGem(string? uid, string dateKey) =>
        Claims.Has(uid, QueueItemType.MembershipClaimStarGem, GemGiftMessage.KeyOf(dateKey));

    /// <summary>The key of today's gift.</summary>
    public static string BuildDailyGiftIdempotencyKey(string seasonId, int day) =>
        DailyGiftMessage.KeyOf(seasonId, day);

    // Claiming.

    public static Task<bool> EnqueueMilestoneClaim(
        string? uid,
        string dailyId,
        List<QuestRewardEntryFb>? previewRewards,
        List<QuestProgressSyncEntryFb>? progressEntries
    ) => QuestChestMessage.Leave(uid, dailyId, previewRewards, progressEntries);

    public static Task<bool> EnqueueQuestSingleClaim(
        string? uid,
        string dailyId,
        string questId,
        List<QuestRewardEntryFb>? previewRewards,
        List<QuestProgressSyncEntryFb>? progressEntries
    ) => QuestMessage.Leave(uid, dailyId, questId, previewRewards, progressEntries);

    /// <param name="signature">Here and below: identifies the set of what is claimed.</param>
    public static Task<bool> EnqueueQuestAllClaim(
        string? uid,
        string dailyId,
        int signature,
        List<QuestRewardEntryFb>? previewRewards,
        List<QuestProgressSyncEntryFb>? progressEntries
    ) => AllQuestsMessage.Leave(uid, dailyId, signature, previewRewards, progressEntries);

    public static Task<bool> EnqueueMailSingleClaim(
        string? uid,
        string mailId,
        List<QuestRewardEntryFb>? previewRewards
    ) => MailClaimMessage.Leave(uid, mailId, previewRewards);

    public static Task<bool> EnqueuePassAllClaim(
        string? uid,
        string passId,
        int reachedLevel,
        int signature,
        List<QuestRewardEntryFb>? previewRewards
    ) => PassClaimMessage.Leave(uid, passId, reachedLevel, signature, previewRewards);

    /// <param name="tierOrder">Counted from 1.</param>
    public static Task<bool> EnqueueAchievementTierClaim(
        string? uid,
        string catalogId,
        string achievementId,
        int tierOrder,
        List<QuestRewardEntryFb>? previewRewards
    ) =>
        achievementId.Length == 0 || tierOrder < 1
            ? Refused
            : AchievementMessage.Leave(uid, catalogId, achievementId, tierOrder, previewRewards);

    public static Task<bool> EnqueueAchievementAllClaim(
        string? uid,
        string? catalogId,
        int signature,
        List<QuestRewardEntryFb>? previewRewards
    ) => AchievementMessage.LeaveAll(uid, catalogId, signature, previewRewards);

    public static Task<bool> EnqueueMembershipStarGemClaim(
        string? uid,
        string dateKey,
        int previewAmount,
        int previewAccelerationTicketAmount
    ) => GemGiftMessage.Leave(uid, dateKey, previewAmount, previewAccelerationTicketAmount);

    public static Task<bool> EnqueueSweepTicketPackageDailySupplyClaim(
        string? uid,
        string dateKey,
        int previewStarGemAmount,
        int previewAccelerationTicketAmount
    ) => TicketGiftMessage.Leave(uid, dateKey, previewStarGemAmount, previewAccelerationTicketAmount);

    public static Task<bool> EnqueueCampaignStarRewardsClaim(string? uid, IEnumerable<string> rewardIds) =>
        StarGiftMessage.Leave(uid, rewardIds);

    public static Task<bool> EnqueueDailyGiftClaim(string uid, string seasonId, int day) =>
        DailyGiftMessage.Leave(uid, seasonId, day);

    // Answers of the server.

    public static ReconcileOutcome ResolveMilestoneFromServer(
        QueueItem item,
        QuestClaimMilestoneResponse resp,
        ReadTicket asked
    ) => QuestChestMessage.Settle(item, resp, asked);

    public static ReconcileOutcome ResolveQuestSingleFromServer(
        QueueItem item,
        QuestClaimRewardResponse resp,
        ReadTicket asked
    ) => QuestMessage.Settle(item, resp, asked);

    public static ReconcileOutcome ResolveQuestAllFromServer(
        QueueItem item,
        QuestClaimAllResponse resp,
        ReadTicket asked
    ) => AllQuestsMessage.Settle(item, resp, asked);

    public static ReconcileOutcome ResolveMailSingleFromServer(
        QueueItem item,
        MailClaimResponse resp,
        ReadTicket asked
    ) => MailClaimMessage.Settle(item, resp, asked);

    public static ReconcileOutcome ResolvePassAllFromServer(
        QueueItem item,
        PassClaimAllResponse resp,
        ReadTicket asked
    ) => PassClaimMessage.Settle(item, resp, asked);

    public static ReconcileOutcome ResolveAchievementFromServer(
        QueueItem item,
        AchievementStateResponse resp,
        ReadTicket asked
    ) => AchievementMessage.Settle(item, resp, asked);

    public static ReconcileOutcome ResolveMembershipStarGemFromServer(
        QueueItem item,
        MembershipClaimDailyStarGemResponse resp,
        ReadTicket asked
    ) => GemGiftMessage.Settle(item, resp, asked);

    public static ReconcileOutcome ResolveSweepTicketPackageDailySupplyFromServer(
        QueueItem item,
        SweepTicketEconomyMutationResponse response,
        ReadTicket asked
    ) => TicketGiftMessage.Settle(item, response, asked);

    public static ReconcileOutcome ResolveCampaignStarRewardsFromServer(
        QueueItem item,
        CampaignClaimStarRewardsResponse response,
        ReadTicket asked
    ) => StarGiftMessage.Settle(item, response, asked);

    public static ReconcileOutcome ResolveDailyGiftFromServer(QueueItem item, DailyClaimResponse resp) =>
        DailyGiftMessage.Settle(item, resp);

    /// <summary>Takes back what the player was shown. Does nothing for messages that claim nothing.</summary>
    public static void OnClaimDeadLettered(QueueItem item)
    {
        if (Messages.Of(item) is { IsClaim: true } claim)
            claim.Undo(item).Watch("taking a claim back");
    }
}
