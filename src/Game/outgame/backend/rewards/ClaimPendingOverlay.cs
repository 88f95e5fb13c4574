using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// A reward counts as taken from the tap on: the claim waits in the queue, and screens add what it will bring until the
/// server has answered. The caller that takes a reward also starts the sending.
/// </summary>
public static partial class ClaimPendingOverlay
{
    internal const string StarGem = "StarGem";

    const string AccelerationTicket = "acceleration_ticket";

    /// <summary>A reward was taken, paid or refused.</summary>
    public static event Action? OnChanged
    {
        add => Claims.Changed += value;
        remove => Claims.Changed -= value;
    }

    /// <summary>The stars of the campaign were paid. Tells the account and the number of gems.</summary>
    public static event Action<string, int>? OnCampaignStarRewardsGranted
    {
        add => Claims.StarRewardsGranted += value;
        remove => Claims.StarRewardsGranted -= value;
    }

    static PendingClaims Claims => Game.Own<PendingClaims>();
    static Task<bool> Refused => Task.FromResult(false);

    // Taking a reward. Screens show it as taken at once, and the answer is true when the claim is on the disk. For a
    // claim that is under way already the answer is false, and nothing changes.

    /// <param name="previewRewards">What the claim will bring, as the screen shows it.</param>
    /// <param name="progressEntries">The progress that earned it, which the server may not have heard of yet.</param>
    public static Task<bool> EnqueueMilestoneClaim(
        string? uid,
        string dailyId,
        List<QuestRewardEntryFb>? previewRewards,
        List<QuestProgressSyncEntryFb>? progressEntries
    ) =>
        dailyId.Length == 0
            ? Refused
            : Claims.Take(
                uid,
                QueueItemType.QuestClaimMilestone,
                ClaimKeys.Milestone(dailyId),
                previewRewards,
                new DurableOutboundQueue.QuestClaimMilestonePayload
                {
                    dailyId = dailyId,
                    previewRewards = previewRewards ?? [],
                    progressEntries = progressEntries ?? [],
                }
            );

    /// <inheritdoc cref="EnqueueMilestoneClaim"/>
    public static Task<bool> EnqueueQuestSingleClaim(
        string? uid,
        string dailyId,
        string questId,
        List<QuestRewardEntryFb>? previewRewards,
        List<QuestProgressSyncEntryFb>? progressEntries
    ) =>
        dailyId.Length == 0 || questId.Length == 0
            ? Refused
            : Claims.Take(
                uid,
                QueueItemType.QuestClaimSingle,
                ClaimKeys.Quest(dailyId, questId),
                previewRewards,
                new DurableOutboundQueue.QuestClaimSinglePayload
                {
                    dailyId = dailyId,
                    questId = questId,
                    previewRewards = previewRewards ?? [],
                    progressEntries = progressEntries ?? [],
                }
            );

    /// <inheritdoc cref="EnqueueMilestoneClaim"/>
    /// <param name="signature">Tells one set of quests from another.</param>
    public static Task<bool> EnqueueQuestAllClaim(
        string? uid,
        string dailyId,
        int signature,
        List<QuestRewardEntryFb>? previewRewards,
        List<QuestProgressSyncEntryFb>? progressEntries
    ) =>
        dailyId.Length == 0
            ? Refused
            : Claims.Take(
                uid,
                QueueItemType.QuestClaimAll,
                ClaimKeys.AllQuests(dailyId, signature),
                previewRewards,
                new DurableOutboundQueue.QuestClaimAllPayload
                {
                    dailyId = dailyId,
                    signature = signature,
                    previewRewards = previewRewards ?? [],
                    progressEntries = progressEntries ?? [],
                }
            );

    public static Task<bool> EnqueueMailSingleClaim(
        string? uid,
        string mailId,
        List<QuestRewardEntryFb>? previewRewards
    ) =>
        mailId.Length == 0
            ? Refused
            : Claims.Take(
                uid,
                QueueItemType.MailClaimSingle,
                ClaimKeys.Mail(mailId),
                previewRewards,
                new DurableOutboundQueue.MailClaimSinglePayload
                {
                    mailId = mailId,
                    previewRewards = previewRewards ?? [],
                }
            );

    /// <param name="signature">Tells one set of rewards from another.</param>
    public static Task<bool> EnqueuePassAllClaim(
        string? uid,
        string passId,
        int reachedLevel,
        int signature,
        List<QuestRewardEntryFb>? previewRewards
    ) =>
        passId.Length == 0
            ? Refused
            : Claims.Take(
                uid,
                QueueItemType.PassClaimAll,
                ClaimKeys.Pass(passId, reachedLevel, signature),
                previewRewards,
                new DurableOutboundQueue.PassClaimAllPayload { passId = passId, previewRewards = previewRewards ?? [] }
            );

    public static Task<bool> EnqueueMembershipStarGemClaim(
        string? uid,
        string dateKey,
        int previewAmount,
        int previewAccelerationTicketAmount
    )
    {
        if (dateKey.Length == 0 || previewAmount < 1)
            return Refused;
        List<QuestRewardEntryFb> rewards = [new() { itemId = StarGem, count = previewAmount }];
        if (previewAccelerationTicketAmount > 0)
            rewards.Add(new() { itemId = AccelerationTicket, count = previewAccelerationTicketAmount });
        return Claims.Take(
            uid,
            QueueItemType.MembershipClaimStarGem,
            ClaimKeys.MembershipGems(dateKey),
            rewards,
            new DurableOutboundQueue.MembershipClaimStarGemPayload { previewRewards = rewards }
        );
    }

    public static Task<bool> EnqueueSweepTicketPackageDailySupplyClaim(
        string? uid,
        string dateKey,
        int previewStarGemAmount,
        int previewAccelerationTicketAmount
    )
    {
        if (dateKey.Length == 0 || previewStarGemAmount < 1 || previewAccelerationTicketAmount < 1)
            return Refused;
        List<QuestRewardEntryFb> rewards =
        [
            new() { itemId = StarGem, count = previewStarGemAmount },
            new() { itemId = AccelerationTicket, count = previewAccelerationTicketAmount },
        ];
        return Claims.Take(
            uid,
            QueueItemType.SweepTicketClaimPackageDailySupply,
            ClaimKeys.SweepTickets(dateKey),
            rewards,
            new DurableOutboundQueue.SweepTicketPackageDailySupplyPayload { previewRewards = rewards }
        );
    }

    public static Task<bool> EnqueueCampaignStarRewardsClaim(string? uid, IEnumerable<string> rewardIds)
    {
        List<string> ids =
        [
            .. rewardIds.Where(static id => !string.IsNullOrWhiteSpace(id)).Distinct().Order(StringComparer.Ordinal),
        ];
        return ids.Count == 0
            ? Refused
            : Claims.Take(
                uid,
                QueueItemType.CampaignClaimStarRewards,
                ClaimKeys.CampaignStars(ids),
                null,
                new DurableOutboundQueue.CampaignClaimStarRewardsPayload { rewardIds = ids }
            );
    }

    /// <summary>
    /// Only in case the answer never comes: the caller also asks the server itself, with the same key.
    /// </summary>
    public static Task<bool> EnqueueDailyGiftClaim(string? uid, string seasonId, int day) =>
        seasonId.Length == 0
            ? Refused
            : Claims.Leave(
                uid,
                QueueItemType.DailyGiftClaim,
                ClaimKeys.DailyGift(seasonId, day),
                new DurableOutboundQueue.DailyGiftClaimPayload { seasonId = seasonId, day = day }
            );

    /// <summary>
    /// Sends the claims whose rewards the player sees already. If he had them on another device, they are taken out of
    /// the popup again. The server is asked about that first: the key of a claim is the same on all devices, so its
    /// answer wouldn't tell.
    /// </summary>
    /// <param name="wasHad">Whether the server has paid these rewards before.</param>
    public static async Task Send(string uid, IReadOnlyList<RewardPopup.RewardItemData> shown, Task<bool> wasHad)
    {
        QueueItem[] claims =
        [
            .. DurableOutboundQueue
                .SnapshotForUid(uid)
                .Where(static item => DurableOutboundQueue.IsClaimType(item.type)),
        ];
        bool isPaid = await wasHad;
        // The queue may have sent them meanwhile, and then these very claims were paid.
        if (isPaid && claims.All(DurableOutboundQueue.IsStillQueued))
            PopupCanvasManager.Instance.rewards.Withdraw(shown);
        await DurableOutboundQueue.TryFlushAsync(uid);
    }

    /// <summary>The key of today's gift.</summary>
    public static string BuildDailyGiftIdempotencyKey(string seasonId, int day) => ClaimKeys.DailyGift(seasonId, day);

    /// <summary>Forgets all claims, because another account plays from now on.</summary>
    public static void ClearAccountScopedCache() => Claims.Forget();

    // Called when the server has answered.

    /// <summary>Takes a claim out of the queue.</summary>
    /// <param name="isPaid">The gems of a paid claim stay in sight until the server tells the balance.</param>
    /// <returns>Whether the reward was taken since the game began.</returns>
    internal static bool End(QueueItem claim, bool isPaid) => Claims.End(claim, isPaid);

    /// <summary>What is counted as owned because of this claim.</summary>
    internal static IEnumerable<ItemIDType> ShownOf(QueueItem item) => Claims.ShownOf(item);

    /// <summary>The server has told the balance of star gems.</summary>
    internal static void CountStarGems() => Claims.CountGems();

    internal static void NotifyChanged() => Claims.Tell();

    internal static void NotifyAchievementGranted(List<AchievementGrantedRewardFb> granted) =>
        Claims.TellAchievements(granted);

    internal static void NotifyCampaignStarRewardsGranted(string uid, int serverRewardAmount) =>
        Claims.TellStars(uid, serverRewardAmount);

    internal static string CatalogOf(string? catalogId) =>
        string.IsNullOrEmpty(catalogId) ? AchievementManager.Catalog : catalogId;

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
