/*
 * Turns a queued claim into a call to the server, and the answer into an ExecuteResult that tells
 * the queue what to do with the item. Most methods take a read ticket, send the claim with the
 * item's idempotency key, let ClaimPendingOverlay reconcile the answer with what was shown, and
 * pass the outcome to one of the two Settle methods. The longer Settle also reports the reward to
 * the telemetry, and then uses the shorter one for the result. Exceptions are not caught here:
 * they go up to QueueCalls.Send.
 */
using System.Globalization;
using OutGame.Analytics;
using static OutGame.Backend.DurableOutboundQueue;

namespace OutGame.Backend;

/// <summary>
/// Sends claims of rewards. Screens have already shown them as paid. When the answer comes,
/// <see cref="ClaimPendingOverlay"/> replaces that by what the server says.
/// </summary>
static class ClaimCalls
{
    public static async Task<ExecuteResult> QuestMilestone(
        QueueItem item,
        QuestClaimMilestonePayload said,
        CancellationToken ct
    )
    {
        // While another quest claim is ahead of this one, nothing is asked of the server, and
        // NotSent says so to the queue.
        if (WaitingQuestClaims.IsBehindAnother(item))
            return ExecuteResult.NotSent;
        // Must come before the await: the ticket marks the moment of asking. Taken afterwards, it
        // would mark the arrival of the answer, and hide what changed locally in between.
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        QuestClaimMilestoneResponse answer = await BackendClients.Quest.ClaimMilestoneAsync(
            new() { idempotencyKey = item.idempotencyKey, progressEntries = said.progressEntries },
            ct
        );
        // The overlay is resolved first, since arguments are evaluated from left to right, and its
        // outcome decides whether Settle reports the rewards as confirmed or the claim as
        // rejected.
        return Settle(
            ClaimPendingOverlay.ResolveMilestoneFromServer(item, answer, asked),
            item,
            RtRewardSource.DailyQuest,
            "milestone:" + said.dailyId,
            Pairs(answer.rewards)
        );
    }

    /// <summary>
    /// Unlike the claims of a milestone or of all quests, a single claim doesn't check for another
    /// one ahead of it.
    /// </summary>
    public static async Task<ExecuteResult> Quest(QueueItem item, QuestClaimSinglePayload said, CancellationToken ct)
    {
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        QuestClaimRewardResponse answer = await BackendClients.Quest.ClaimRewardAsync(
            new()
            {
                questId = said.questId,
                idempotencyKey = item.idempotencyKey,
                progressEntries = said.progressEntries,
            },
            ct
        );
        // The reward's id joins day and quest, so that the same quest on another day counts as
        // another reward: "d1" and "q7" give "d1:q7".
        return Settle(
            ClaimPendingOverlay.ResolveQuestSingleFromServer(item, answer, asked),
            item,
            RtRewardSource.DailyQuest,
            $"{said.dailyId}:{said.questId}",
            Pairs(answer.rewards)
        );
    }

    public static async Task<ExecuteResult> AllQuests(QueueItem item, QuestClaimAllPayload said, CancellationToken ct)
    {
        // Held back in the same way as a milestone, before the ticket is taken and before any
        // request.
        if (WaitingQuestClaims.IsBehindAnother(item))
            return ExecuteResult.NotSent;
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        QuestClaimAllResponse answer = await BackendClients.Quest.ClaimAllAsync(
            new() { idempotencyKey = item.idempotencyKey, progressEntries = said.progressEntries },
            ct
        );
        // Counts the claimed quests instead of the kinds of reward. Five quests that all pay the
        // same currency are reported as 5, where the default would give 1.
        return Settle(
            ClaimPendingOverlay.ResolveQuestAllFromServer(item, answer, asked),
            item,
            RtRewardSource.DailyQuest,
            "all:" + said.dailyId,
            Pairs(answer.rewards),
            claimable: answer.claimedQuests.Count
        );
    }

    public static async Task<ExecuteResult> Mail(QueueItem item, MailClaimSinglePayload said, CancellationToken ct)
    {
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        MailClaimResponse answer = await FirebaseMailBackendClient.Instance.ClaimMailAsync(
            new() { mailId = said.mailId, idempotencyKey = item.idempotencyKey },
            ct
        );
        // Mail rewards are paired up here because Pairs takes only the entries of quests.
        return Settle(
            ClaimPendingOverlay.ResolveMailSingleFromServer(item, answer, asked),
            item,
            RtRewardSource.Mail,
            said.mailId,
            [.. answer.rewards.Select(reward => (reward.itemId, reward.count))]
        );
    }

    public static async Task<ExecuteResult> Pass(QueueItem item, PassClaimAllPayload said, CancellationToken ct)
    {
        // For a pass that depends on cleared stages, the server gets the stage progress before the
        // claim that relies on it. If this throws, the claim isn't sent in this attempt.
        if (PassService.IsStageClearPass(null, said.passId))
            await PassService.SyncStageProgressToServerAsync();
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        PassClaimAllResponse answer = await FirebasePassBackendClient.Instance.ClaimAllAsync(
            new() { passId = said.passId, idempotencyKey = item.idempotencyKey },
            ct
        );
        // Pass claims have analytics of their own, which get the answer before the overlay does.
        // That is why the short Settle follows, which reports nothing.
        PassService.LogCommittedPassClaimAllAnalytics(said.passId, answer);
        return Settle(ClaimPendingOverlay.ResolvePassAllFromServer(item, answer, asked));
    }

    public static async Task<ExecuteResult> Achievement(
        QueueItem item,
        AchievementClaimPayload said,
        CancellationToken ct
    )
    {
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        // The manager makes the call itself. It gets the item's key, so a repeated attempt carries
        // the same key as the first.
        AchievementStateResponse answer = await AchievementManager.ExecuteQueuedClaimAsync(
            said.achievementId,
            said.tierOrder,
            ClaimPendingOverlay.CatalogOf(said.catalogId),
            item.idempotencyKey,
            ct
        );
        return Settle(ClaimPendingOverlay.ResolveAchievementFromServer(item, answer, asked));
    }

    public static async Task<ExecuteResult> MembershipGems(QueueItem item, CancellationToken ct)
    {
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        // The ticket is already taken when the arguments are evaluated, so the await inside them
        // doesn't change the order: ticket, request, reconciliation.
        return Settle(
            ClaimPendingOverlay.ResolveMembershipStarGemFromServer(
                item,
                await FirebaseMembershipBackendClient.Instance.ClaimDailyStarGemAsync(
                    new() { idempotencyKey = item.idempotencyKey },
                    ct
                ),
                asked
            )
        );
    }

    public static async Task<ExecuteResult> DailyGift(QueueItem item, DailyGiftClaimPayload said, CancellationToken ct)
    {
        // Without a season the claim can't name its gift, and the stored payload won't change, so
        // another attempt would be pointless.
        if (said.seasonId.Length == 0)
            return ExecuteResult.DeadLetter;
        DailyClaimResponse answer = await BackendClients.Daily.ClaimRewardAsync(
            new()
            {
                seasonId = said.seasonId,
                day = said.day,
                idempotencyKey = item.idempotencyKey,
            },
            ct
        );
        // No ticket is passed, as this reconciliation takes none. The invariant culture keeps the
        // id the same on all devices, for instance "s1:3" for day 3 of season "s1". A gift sent to
        // the mailbox is reported as "delivered_to_mail" in place of its main reward, but still
        // with that reward's amount.
        return Settle(
            ClaimPendingOverlay.ResolveDailyGiftFromServer(item, answer),
            item,
            RtRewardSource.Attendance,
            string.Create(CultureInfo.InvariantCulture, $"{said.seasonId}:{said.day}"),
            [.. answer.rewards.Select(reward => (reward.itemId, reward.count))],
            resource: answer.deliveredToMail ? "delivered_to_mail" : null
        );
    }

    public static async Task<ExecuteResult> CampaignStars(
        QueueItem item,
        CampaignClaimStarRewardsPayload said,
        CancellationToken ct
    )
    {
        // An empty list claims nothing, so the item is given up before the clears are
        // synchronized.
        if (said.rewardIds.Count == 0)
            return ExecuteResult.DeadLetter;
        // The server must first know of all clears, or it would refuse to pay for their stars.
        bool areClearsKnown = await CampaignProgressService.SynchronizeLegacyHnscIfNeededAsync(ct);
        if (!areClearsKnown)
            return ExecuteResult.Retry;
        // Taken only after the synchronization, so that the ticket is no older than the changes
        // which that may have made.
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        // Drawn before the request, like the ticket, so that the overlay gets the number that
        // belongs to this request and not to a later one.
        int question = CampaignProgressService.CountQuestion();
        return Settle(
            ClaimPendingOverlay.ResolveCampaignStarRewardsFromServer(
                item,
                await BackendClients.Campaign.ClaimStarRewardsAsync(
                    new() { idempotencyKey = item.idempotencyKey, rewardIds = said.rewardIds },
                    ct
                ),
                asked,
                question
            )
        );
    }

    public static async Task<ExecuteResult> SweepTickets(QueueItem item, CancellationToken ct)
    {
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        // Only the key goes to the server: the item has no payload to read.
        return Settle(
            ClaimPendingOverlay.ResolveSweepTicketPackageDailySupplyFromServer(
                item,
                await FirebaseSweepTicketEconomyBackendClient.Instance.ClaimPackageDailySupplyAsync(
                    item.idempotencyKey,
                    ct
                ),
                asked
            )
        );
    }

    /// <summary>Reports the reward to the telemetry, unless the claim is sent again.</summary>
    /// <param name="claimable">How many things were claimed. By default, the number of different rewards.</param>
    /// <param name="resource">What was gained. By default, the main reward.</param>
    static ExecuteResult Settle(
        ClaimPendingOverlay.ReconcileOutcome outcome,
        QueueItem item,
        string source,
        string rewardId,
        List<(string Id, int Count)> rewards,
        long? claimable = null,
        string? resource = null
    )
    {
        // Only Committed and Rejected are reported. Any other outcome, such as Retry, leaves
        // before the telemetry, so an attempt that will be repeated isn't counted.
        bool isGranted = outcome == ClaimPendingOverlay.ReconcileOutcome.Committed;
        if (!isGranted && outcome != ClaimPendingOverlay.ReconcileOutcome.Rejected)
            return Settle(outcome);
        // A refused claim has no rewards.
        RetentionTelemetry.TryPickPrimaryReward(
            isGranted ? rewards.Select(static reward => ((string?)reward.Id, reward.Count)) : null,
            out string? main,
            out int amount,
            out int kinds
        );
        // A resource given by the caller wins over the main reward, also when the list of rewards
        // is empty.
        resource ??= main;
        // Amounts and kinds of zero are sent as null, meaning unknown. A claimable of 0 given by
        // the caller stays 0, because ?? replaces only null.
        RetentionTelemetry.ReportReward(
            source,
            rewardId,
            isGranted ? RtRewardPhase.Confirmed : RtRewardPhase.Rejected,
            claimable ?? (kinds > 0 ? kinds : null),
            resource,
            amount > 0 ? amount : null,
            nextResetAtMs: null,
            RtAuthority.ServerSnapshot,
            RtDedup.Session,
            item.uid
        );
        return Settle(outcome);
    }

    static List<(string Id, int Count)> Pairs(List<QuestRewardEntryFb> rewards) =>
        [.. rewards.Select(reward => (reward.itemId, reward.count))];

    /// <summary>
    /// Rejected becomes a dead letter because the server has decided. Everything besides Rejected
    /// and Retry counts as Success, so a new outcome needs its own line here if it means anything
    /// else.
    /// </summary>
    static ExecuteResult Settle(ClaimPendingOverlay.ReconcileOutcome outcome) =>
        outcome switch
        {
            ClaimPendingOverlay.ReconcileOutcome.Rejected => ExecuteResult.DeadLetter,
            ClaimPendingOverlay.ReconcileOutcome.Retry => ExecuteResult.Retry,
            _ => ExecuteResult.Success,
        };
}
