using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>Members that nothing in the game uses, but other code may.</summary>
public static partial class ClaimPendingOverlay
{
    public static bool HasPendingMilestoneForDisplay() =>
        Claims.Has(AuthRuntimeContext.Uid, static item => item.type == QueueItemType.QuestClaimMilestone);

    public static bool HasPendingQuestSingle(string? uid, string dailyId, string questId) =>
        Claims.Has(uid, QueueItemType.QuestClaimSingle, ClaimKeys.Quest(dailyId, questId));

    public static bool HasPendingQuestAll(string? uid, string dailyId, int signature) =>
        Claims.Has(uid, QueueItemType.QuestClaimAll, ClaimKeys.AllQuests(dailyId, signature));

    public static bool HasPendingPassAll(string? uid, string passId, int reachedLevel, int signature) =>
        Claims.Has(uid, QueueItemType.PassClaimAll, ClaimKeys.Pass(passId, reachedLevel, signature));

    public static bool HasPendingAchievementTier(string? uid, string? catalogId, string achievementId, int tierOrder) =>
        Claims.Has(
            uid,
            QueueItemType.AchievementClaim,
            ClaimKeys.Achievement(CatalogOf(catalogId), achievementId, tierOrder)
        );

    public static bool HasPendingMembershipStarGem(string? uid, string dateKey) =>
        Claims.Has(uid, QueueItemType.MembershipClaimStarGem, ClaimKeys.MembershipGems(dateKey));

    /// <summary>The server has paid for achievements.</summary>
    public static event Action<List<AchievementGrantedRewardFb>>? OnAchievementGranted
    {
        add => Claims.AchievementGranted += value;
        remove => Claims.AchievementGranted -= value;
    }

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
            : TakeAchievement(
                uid,
                ClaimKeys.Achievement(CatalogOf(catalogId), achievementId, tierOrder),
                catalogId,
                achievementId,
                tierOrder,
                previewRewards
            );

    /// <param name="signature">Identifies the set of claimed tiers.</param>
    public static Task<bool> EnqueueAchievementAllClaim(
        string? uid,
        string? catalogId,
        int signature,
        List<QuestRewardEntryFb>? previewRewards
    ) =>
        TakeAchievement(
            uid,
            ClaimKeys.AllAchievements(CatalogOf(catalogId), signature),
            catalogId,
            achievementId: "",
            tierOrder: 0,
            previewRewards
        );

    static Task<bool> TakeAchievement(
        string? uid,
        string key,
        string? catalogId,
        string achievementId,
        int tierOrder,
        List<QuestRewardEntryFb>? previewRewards
    ) =>
        Claims.Take(
            uid,
            QueueItemType.AchievementClaim,
            key,
            previewRewards,
            new DurableOutboundQueue.AchievementClaimPayload
            {
                achievementId = achievementId,
                tierOrder = tierOrder,
                catalogId = CatalogOf(catalogId),
                previewRewards = previewRewards ?? [],
            }
        );
}
