/*
 * Turns the server's answer to a claim into a ReconcileOutcome, ends the claim, and brings the
 * local counts in line with the answer. Each Resolve method first judges the answer, and returns
 * Retry while the claim is still open if payment isn't proven. Whether the answer is outdated is
 * worked out next, before the claim ends, and then the writing runs. Counts come from the answer
 * if it is fresh, and are otherwise read from the server. Claims that were given up arrive at
 * OnClaimDeadLettered instead, which takes the shown reward back.
 */
using Engine;
using static OutGame.Backend.ClaimEnds;
using static OutGame.Backend.RewardSettlement;

namespace OutGame.Backend;

/// <summary>Takes the server's answer to each kind of claim.</summary>
public static partial class ClaimPendingOverlay
{
    /// <summary>
    /// Says how a claim ended. Rejected is the outcome for which claims are ended as unpaid, and
    /// Retry is returned without ending the claim.
    /// </summary>
    public enum ReconcileOutcome
    {
        /// <summary>
        /// The server has paid with this answer. Mail and pass rewards are written from the answer
        /// only for this outcome.
        /// </summary>
        Committed = 0,

        /// <summary>
        /// The reward was paid before: either the answer to this claim was lost, or another device has claimed it.
        /// </summary>
        AlreadyDone = 1,
        /// <summary>
        /// The server refused the claim, so what was shown as taken has to be corrected.
        /// </summary>
        Rejected = 2,

        /// <summary>The answer doesn't prove that the reward was paid, so the claim is sent again.</summary>
        Retry = 3,
    }

    /// <summary>
    /// A value of claimResult. The milestone was paid, though under another key, so it maps to
    /// AlreadyDone and not to Rejected.
    /// </summary>
    const string PaidElsewhere = "already_claimed_other";

    /// <param name="asked">Here and in the methods below: taken when the claim was sent.</param>
    public static ReconcileOutcome ResolveMilestoneFromServer(
        QueueItem item,
        QuestClaimMilestoneResponse resp,
        ReadTicket asked
    )
    {
        // The text in claimResult outranks ok, which is used only when the text is empty. A text
        // that isn't listed here ends as Rejected even if ok is true, so a new server value needs
        // its own case.
        ReconcileOutcome outcome = resp.claimResult switch
        {
            "" => Judge(resp.ok, isRepeated: false),
            "claimed" => ReconcileOutcome.Committed,
            "duplicate_same_key" or PaidElsewhere => ReconcileOutcome.AlreadyDone,
            _ => ReconcileOutcome.Rejected,
        };
        // A repeated answer may be older than everything that is known, and so is the default ticket.
        return FinishQuest(item, outcome, resp.rewards, resp.idempotent ? default : asked, static quests =>
            quests.MarkMilestoneAsClaimed()
        );
    }

    /// <summary>
    /// The error for a claimed quest is checked before Judge, because it comes with ok false and
    /// Judge is given only the two flags. Without this check, a quest that was paid earlier could
    /// pass for a refused one.
    /// </summary>
    public static ReconcileOutcome ResolveQuestSingleFromServer(
        QueueItem item,
        QuestClaimRewardResponse resp,
        ReadTicket asked
    ) =>
        FinishQuest(
            item,
            !resp.ok && resp.error == "ERR_ALREADY_CLAIMED"
                ? ReconcileOutcome.AlreadyDone
                : Judge(resp.ok, resp.idempotent),
            resp.rewards,
            asked,
            quests =>
            {
                // The answer may leave the quest's id empty. Then there is no quest to mark.
                if (resp.questId.Length > 0)
                    quests.MarkAsClaimed(resp.questId);
            }
        );

    public static ReconcileOutcome ResolveQuestAllFromServer(
        QueueItem item,
        QuestClaimAllResponse resp,
        ReadTicket asked
    )
    {
        ReconcileOutcome outcome = Judge(resp.ok, resp.idempotent);
        // Accepted, but with neither quests nor milestone: nothing was paid yet, so this must
        // return before FinishQuest. An answer with no quests but milestoneClaimed true did pay
        // something and goes on.
        if (outcome == ReconcileOutcome.Committed && resp.claimedQuests.Count == 0 && !resp.milestoneClaimed)
            return WaitForProgress(item);
        return FinishQuest(item, outcome, resp.rewards, asked, quests =>
        {
            // The screen shows the milestone as claimed, but the server hasn't paid it.
            if (quests.MilestoneClaimed && !resp.milestoneClaimed)
                quests.RequestServerStateRefreshAsync();
            // Marks the quests that the server names, which may be fewer than the screen showed as
            // claimed.
            foreach (string quest in resp.claimedQuests)
                if (quest.Length > 0)
                    quests.MarkAsClaimed(quest);
            if (resp.milestoneClaimed)
                quests.MarkMilestoneAsClaimed();
        });
    }

    public static ReconcileOutcome ResolveMailSingleFromServer(QueueItem item, MailClaimResponse resp, ReadTicket asked)
    {
        ReconcileOutcome outcome = Judge(resp.ok, resp.idempotent);
        // Prepared before Finish, not inside Write, because ending the claim marks some counts as
        // new and the answer could then look overtaken by its own claim.
        Action pay = Payment(item, From(resp.rewards), asked);
        return Finish(item, outcome, Write, ClaimResyncs.Mail);

        void Write()
        {
            // Both AlreadyDone and Rejected read the counts anew, since the answer isn't a payment
            // made just now.
            if (outcome == ReconcileOutcome.Committed)
                pay();
            else
                ClaimResyncs.Mail();
            // A refused mail can perhaps be claimed again, so the inbox is read at once. Otherwise
            // it is enough that the cached inbox is no longer used.
            if (outcome == ReconcileOutcome.Rejected)
                ClaimResyncs.Inbox();
            else
                MailService.InvalidateInboxCachePublic();
        }
    }

    public static ReconcileOutcome ResolvePassAllFromServer(QueueItem item, PassClaimAllResponse resp, ReadTicket asked)
    {
        string passId = item.Payload<DurableOutboundQueue.PassClaimAllPayload>()?.passId ?? "";
        ReconcileOutcome outcome = Judge(resp.ok, resp.idempotent);
        // An accepted claim without levels has two meanings. For a stage-clear pass, or if
        // PassService asks for a retry, the server's progress lags behind and the claim waits.
        // Otherwise there was nothing left to claim, so it becomes AlreadyDone: pay isn't called,
        // and Pass is told isPaid false.
        if (outcome == ReconcileOutcome.Committed && resp.claimedLevels.Count == 0)
        {
            if (
                PassService.IsStageClearPass(progressionMode: null, passId)
                || PassService.ShouldRetryPassClaimAllEmptyResponse(passId, resp)
            )
                return WaitForProgress(item);
            outcome = ReconcileOutcome.AlreadyDone;
        }
        Action pay = Payment(item, From(resp.rewards), asked);
        return Finish(item, outcome, Write, () => ClaimResyncs.Pass(item, isPaid: false));

        void Write()
        {
            // Runs for each outcome that gets here, so that the pass levels are corrected after a
            // refusal too. Only the payment below depends on Committed.
            PassService.ApplyPassClaimAllReconcile(passId, resp, rejected: outcome == ReconcileOutcome.Rejected);
            if (outcome == ReconcileOutcome.Committed)
                pay();
            ClaimResyncs.Pass(item, isPaid: outcome == ReconcileOutcome.Committed);
        }
    }

    public static ReconcileOutcome ResolveAchievementFromServer(
        QueueItem item,
        AchievementStateResponse resp,
        ReadTicket asked
    )
    {
        // Looks for a part of the error in any case, so "err_already_claimed" matches too. The
        // idempotent flag doesn't change the outcome here: a repeated answer with ok is still
        // Committed, and only isOld keeps its counts from being taken as fresh.
        ReconcileOutcome outcome =
            resp.ok ? ReconcileOutcome.Committed
            : resp.error.Contains("ALREADY_CLAIMED", StringComparison.OrdinalIgnoreCase) ? ReconcileOutcome.AlreadyDone
            : ReconcileOutcome.Rejected;
        List<Entry> paid = From(resp.grantedRewards);
        // Worked out before Finish, because ending the claim marks some counts as new.
        bool isOld = resp.idempotent || IsOvertaken(paid, asked);
        return Finish(item, outcome, Write, () => RecoverAuthority(UntoldOf(item, [])));

        void Write()
        {
            // The answer carries the whole achievement state, so it replaces the local one even
            // after a refusal.
            AchievementManager.Instance.ReplaceState(resp);
            if (resp.ok)
                ApplyConfirmed(paid, freshGrant: !isOld);
            // Reads the counts of rewards that were shown but not answered. If items A and B were
            // shown and the answer names only A, the place where B is kept is read. If it names
            // none, this covers all that were shown.
            RecoverAuthority(UntoldOf(item, paid));
            if (resp.ok)
                NotifyAchievementGranted(resp.grantedRewards);
        }
    }

    public static ReconcileOutcome ResolveMembershipStarGemFromServer(
        QueueItem item,
        MembershipClaimDailyStarGemResponse resp,
        ReadTicket asked
    )
    {
        // The answer tells balances, not amounts added. An outdated one would overwrite later
        // changes, so in that case Write reads the balances instead.
        bool isOld =
            resp.idempotent
            || IsOvertaken(DailySupply.From(resp.newStarGemBalance, resp.newAccelerationTicketBalance), asked);
        return Finish(item, Judge(resp.ok, resp.idempotent), Write, DailySupply.Recover);

        void Write()
        {
            if (isOld)
                DailySupply.Recover();
            else
                ShopManager.Instance.ApplyDailyStarGemServerResult(
                    resp.newStarGemBalance,
                    resp.newAccelerationTicketBalance
                );
        }
    }

    public static ReconcileOutcome ResolveSweepTicketPackageDailySupplyFromServer(
        QueueItem item,
        SweepTicketEconomyMutationResponse response,
        ReadTicket asked
    )
    {
        List<Entry> told = DailySupply.From(response.newStarGemBalance, response.newAccelerationTicketBalance);
        bool isOld = response.idempotent || IsOvertaken(told, asked);
        return Finish(item, Judge(response.ok, response.idempotent), Write, DailySupply.Recover);

        void Write()
        {
            if (isOld)
                DailySupply.Recover();
            else
                ApplyConfirmed(told, freshGrant: true);
            // Outside the choice above: the ticket state in the answer is handed on even when its
            // balances were too old to write.
            ShopManager.Instance.Tickets.Count(response);
        }
    }

    public static ReconcileOutcome ResolveCampaignStarRewardsFromServer(
        QueueItem item,
        CampaignClaimStarRewardsResponse response,
        ReadTicket asked,
        int question
    )
    {
        // Must return before End, so that the claim stays open. For example, ok with one reward id
        // but a rewardAmount of 0 contradicts itself and is sent again, while no ids with an
        // amount of 0 and a balance of 0 or more is accepted.
        if (response.ok && !ProvesStarRewards(response))
            return ReconcileOutcome.Retry;
        // An accepted answer without reward ids paid nothing new, so it is judged as a repeat even
        // if idempotent is false.
        ReconcileOutcome outcome = Judge(
            response.ok,
            response.idempotent || response.claimedRewardIds is not { Count: > 0 }
        );
        // Only the star gem balance is compared with the ticket. It is checked before End for the
        // same reason as in the other claims.
        bool isOld = response.idempotent || IsProtectedFromRead(WalletBarrierKey(StarGem), asked);
        // End and Tell are called one by one, because the result of End is needed below and
        // ClaimEnds.Finish doesn't return it. End still has to come first.
        bool isOfNow = End(item, isPaid: outcome != ReconcileOutcome.Rejected);
        Tell(item, Write, static () => RecoverAuthority(Domain.Wallet));
        // Comes after the balance has been handled, so that listeners who look at it don't find
        // the old one.
        if (outcome == ReconcileOutcome.Committed && isOfNow)
            NotifyCampaignStarRewardsGranted(item.uid, response.rewardAmount);
        return outcome;

        void Write()
        {
            // A repeated answer doesn't know the stages that were cleared since the first one.
            int told = response.idempotent ? 0 : question;
            // A refusal can still carry progress, which is then taken without a reward. A refusal
            // without progress writes nothing.
            if (response.ok)
                CampaignProgressService.ApplyClaimStarRewardsResponse(response, told, isBalanceOld: isOld);
            else if (response.campaignProgress is { } progress)
                CampaignProgressService.ApplyAuthoritativeProgress(progress, saveImmediately: false, told);
        }
    }

    public static ReconcileOutcome ResolveDailyGiftFromServer(QueueItem item, DailyClaimResponse resp)
    {
        // The season in the payload is the one that was claimed, so it goes first. The season of
        // the answer is used only if the payload is missing or names none.
        string said = item.Payload<DurableOutboundQueue.DailyGiftClaimPayload>()?.seasonId ?? "",
            season = said.Length > 0 ? said : resp.seasonId;
        return Finish(item, Judge(resp.ok, resp.idempotent), Write, () => ClaimResyncs.DailyGift(season));

        void Write()
        {
            if (!resp.ok)
            {
                // After a refusal nothing from the answer is written. The season's state is read
                // again, as the screen may still show the gift as taken.
                ClaimResyncs.DailyGift(season);
                return;
            }
            // A repeated answer may come a day later, when the next gift can already be claimed.
            if (resp.statusAfterClaim is not { canClaimToday: true })
                DailyService.MarkSessionClaimedToday(season);
            // Old caches are dropped before the status from the answer is stored. The other way
            // round, the fresh status could be dropped with them.
            DailyService.InvalidateDailyGiftCachesPublic(season);
            if (resp.statusAfterClaim is { } now)
                SaveLoadDataManager.Instance.ApplyDailyGiftServerCache(
                    season,
                    now.currentDay,
                    now.lastClaimDate,
                    now.claimedIndices,
                    save: true
                );
            // A gift sent by mail hasn't changed the counts yet, so only the inbox is out of date.
            if (resp.deliveredToMail)
                MailService.InvalidateInboxCachePublic();
            // The answer tells what was given, but not the new counts, so they are read.
            else
                RecoverAuthority(
                    DomainsOf([.. resp.rewards.Select(static reward => new Entry(reward.itemId, reward.count, "", -1))])
                );
        }
    }

    /// <summary>Called when a claim was given up. The player doesn't get the reward that he was shown.</summary>
    public static void OnClaimDeadLettered(QueueItem item)
    {
        bool isUnanswered = End(item, isPaid: false);
        // Stands outside the account check below, because the rollback is given the item's own uid
        // and must also happen when someone else is playing by now.
        if (item.type == QueueItemType.PassClaimAll)
            PassService.RollbackPendingPassClaim(
                item.uid,
                item.Payload<DurableOutboundQueue.PassClaimAllPayload>()?.passId ?? ""
            );
        if (IsOfWhoPlays(item))
        {
            // The reward may have been paid all the same, and counts that the server has told meanwhile were ignored.
            if (isUnanswered)
                RecoverAuthority(UntoldOf(item, []));
            // Comes after the claim has ended, so that what is read here isn't mixed with a reward
            // that still counts as pending.
            ClaimResyncs.AfterLoss(item);
        }
        // Also called when another account is playing, since the claim has ended either way. It
        // comes last, so that screens see the finished rollback.
        NotifyChanged();
    }

    /// <summary>Whether a granted claim tells everything that it must, without contradictions.</summary>
    static bool ProvesStarRewards(CampaignClaimStarRewardsResponse response) =>
        response is { campaignProgress: not null, claimedRewardIds: { } ids, newStarGemBalance: >= 0 }
        && (ids.Count == 0 ? response.rewardAmount == 0 : response is { newStarGemBalance: > 0, rewardAmount: > 0 });
}
