/*
 * Checks the arguments of a claim, builds its key with ClaimKeys and its payload for
 * DurableOutboundQueue, and hands both to Claims. The checks come first, so a refused claim never
 * reaches Claims. The rewards travel twice: to Take for the preview, where they may be null, and
 * in the payload, where null becomes an empty list. Star rewards have no preview, and the daily
 * gift goes through Leave instead of Take. The methods that tell what is pending must use the same
 * type and an equal key to find a claim again.
 */
namespace OutGame.Backend;

/// <summary>
/// Methods that claim a reward. Screens show it as claimed at once; the returned task is true once the claim is on the
/// disk. If the same claim is already under way, nothing happens, and the task is already complete with false. If the
/// disk fails, it becomes false later.
/// </summary>
public static partial class ClaimPendingOverlay
{
    /// <summary>
    /// An already completed task, used when a claim fails its checks. The caller can't tell this
    /// false from the one for a claim that is already under way.
    /// </summary>
    static Task<bool> Refused => Task.FromResult(false);

    /// <param name="previewRewards">What the claim will bring. Screens add it to the balances.</param>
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
    /// <param name="signature">Identifies the set of claimed quests.</param>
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

    /// <summary>
    /// The key depends on the mail alone, so a second call for the same mail with other rewards is
    /// still the same claim. An empty id would give all such mails one common key, which is why it
    /// is refused.
    /// </summary>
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

    /// <param name="signature">Identifies the set of claimed rewards.</param>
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

    /// <summary>
    /// Builds the preview from two plain amounts instead of taking a list. With 100 gems and 2
    /// tickets it has two entries, with 100 gems and 0 tickets only one, and with 0 gems and 2
    /// tickets the claim is refused.
    /// </summary>
    public static Task<bool> EnqueueMembershipStarGemClaim(
        string? uid,
        string dateKey,
        int previewAmount,
        int previewAccelerationTicketAmount
    )
    {
        // Gems are the part that must be there. The ticket amount isn't tested, because zero
        // tickets is a valid gift.
        if (dateKey.Length == 0 || previewAmount < 1)
            return Refused;
        // Tickets are only added above zero, so no entry with a zero or negative count gets into
        // the preview or the payload.
        List<QuestRewardEntryFb> rewards = [new() { itemId = StarGem, count = previewAmount }];
        if (previewAccelerationTicketAmount > 0)
            rewards.Add(new() { itemId = AccelerationTicket, count = previewAccelerationTicketAmount });
        // The payload has no field set for the date, so the key alone carries it. Calling again
        // for the same date with other amounts gives the same key and so counts as the same claim.
        return Claims.Take(
            uid,
            QueueItemType.MembershipClaimStarGem,
            ClaimKeys.MembershipGems(dateKey),
            rewards,
            new DurableOutboundQueue.MembershipClaimStarGemPayload { previewRewards = rewards }
        );
    }

    /// <summary>
    /// Differs from the membership gift in that the supply always consists of both gems and
    /// tickets, so neither may be missing.
    /// </summary>
    public static Task<bool> EnqueueSweepTicketPackageDailySupplyClaim(
        string? uid,
        string dateKey,
        int previewStarGemAmount,
        int previewAccelerationTicketAmount
    )
    {
        // One amount below 1 refuses the whole claim: 50 gems and 0 tickets are not claimed as
        // gems alone.
        if (dateKey.Length == 0 || previewStarGemAmount < 1 || previewAccelerationTicketAmount < 1)
            return Refused;
        // Both entries can be added without a test, since the check above leaves only amounts of 1
        // or more.
        List<QuestRewardEntryFb> rewards =
        [
            new() { itemId = StarGem, count = previewStarGemAmount },
            new() { itemId = AccelerationTicket, count = previewAccelerationTicketAmount },
        ];
        // The same list serves as preview and as payload, so the balances on screen and the stored
        // claim agree. As with the membership gift, the date is only in the key.
        return Claims.Take(
            uid,
            QueueItemType.SweepTicketClaimPackageDailySupply,
            ClaimKeys.SweepTickets(dateKey),
            rewards,
            new DurableOutboundQueue.SweepTicketPackageDailySupplyPayload { previewRewards = rewards }
        );
    }

    /// <summary>
    /// Brings the ids into one fixed form before the key is made, so that the same set of rewards
    /// is recognized as the same claim in whatever order the caller lists it. The sequence itself
    /// must not be null.
    /// </summary>
    public static Task<bool> EnqueueCampaignStarRewardsClaim(string? uid, IEnumerable<string> rewardIds)
    {
        // Blank ids are dropped, repeated ones merged and the rest sorted: "b", " ", "a", "b"
        // becomes "a", "b". Ordinal order is the same under every language setting, so the key is
        // too. Ids are neither trimmed nor matched without case, so "a" and "A" stay two rewards.
        List<string> ids =
        [
            .. rewardIds.Where(static id => !string.IsNullOrWhiteSpace(id)).Distinct().Order(StringComparer.Ordinal),
        ];
        // Without a usable id there is nothing to claim. The preview is null because only ids are
        // known here, not amounts. GetPendingCampaignStarRewardIds later reads these ids back from
        // the payload.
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
    /// Only makes sure that the claim isn't lost: the caller also sends it to the server itself, with the same key.
    /// </summary>
    public static Task<bool> EnqueueDailyGiftClaim(string uid, string seasonId, int day) =>
        seasonId.Length == 0
            ? Refused
            : Claims.Leave(
                uid,
                QueueItemType.DailyGiftClaim,
                ClaimKeys.DailyGift(seasonId, day),
                new DurableOutboundQueue.DailyGiftClaimPayload { seasonId = seasonId, day = day }
            );
}
