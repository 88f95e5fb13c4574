/*
 * Passes calls on to the message type of each claim and holds no state itself. The HasPending
 * methods rebuild a key with that type's KeyOf and look it up in Claims, so they must be given the
 * same parts the claim was made from. The Enqueue methods check the ids, build a message with Of
 * and hand it to Claims.Take, or hand over null if a check fails. Once the server has answered,
 * the Resolve methods let a blank message of the same type settle the queue item, and
 * OnClaimDeadLettered undoes a claim that was given up.
 */
using Engine;
using OutGame.Auth;
using static OutGame.Backend.RewardSettlement;

namespace OutGame.Backend;

/// <summary>
/// Members that nothing in the game uses, but other code may. Each leads to the
/// <see cref="ClaimMessage{T, TAnswer}"/> of its kind.
/// </summary>
public static partial class ClaimPendingOverlay
{
    /// <summary>The server has paid for achievements.</summary>
    public static event Action<List<AchievementGrantedRewardFb>>? OnAchievementGranted
    {
        // The handler is kept by the PendingClaims object that Claims returns at this moment, not
        // by this static class.
        add => Claims.AchievementGranted += value;
        // Claims is looked up again here, so a handler is only removed if this is still the object
        // it was added to.
        remove => Claims.AchievementGranted -= value;
    }

    // Whether a claim waits.

    public static bool HasPendingMilestoneForDisplay() =>
        Claims.Has(AuthRuntimeContext.Uid, static item => item.type == QueueItemType.QuestClaimMilestone);

    /// <summary>
    /// Asks about the account it is given, not the one that plays now. Only the type for single
    /// quests is searched, so a claim for all quests of the day has to be asked for with
    /// HasPendingQuestAll.
    /// </summary>
    public static bool HasPendingQuestSingle(string? uid, string dailyId, string questId) =>
        Claims.Has(uid, QueueItemType.QuestClaimSingle, QuestMessage.KeyOf(dailyId, questId));

    /// <summary>
    /// The signature goes into the key next to the day, so pass the one that the claim was made
    /// with.
    /// </summary>
    public static bool HasPendingQuestAll(string? uid, string dailyId, int signature) =>
        Claims.Has(uid, QueueItemType.QuestClaimAll, AllQuestsMessage.KeyOf(dailyId, signature));

    /// <summary>
    /// Level and signature are both part of the key. After the player reaches another level, ask
    /// with the level that was claimed, not the new one.
    /// </summary>
    public static bool HasPendingPassAll(string? uid, string passId, int reachedLevel, int signature) =>
        Claims.Has(uid, QueueItemType.PassClaimAll, PassClaimMessage.KeyOf(passId, reachedLevel, signature));

    /// <summary>
    /// The catalog may be null here, because CatalogOf turns it into the name that the key needs. A
    /// tier below 1 is never claimed through EnqueueAchievementTierClaim.
    /// </summary>
    public static bool HasPendingAchievementTier(string? uid, string? catalogId, string achievementId, int tierOrder) =>
        Claims.Has(
            uid,
            QueueItemType.AchievementClaim,
            AchievementMessage.KeyOf(AchievementMessage.CatalogOf(catalogId), achievementId, tierOrder)
        );

    /// <summary>
    /// The key is made from the date without any amounts, so the claim is found however many gems
    /// it promised.
    /// </summary>
    public static bool HasPendingMembershipStarGem(string? uid, string dateKey) =>
        Claims.Has(uid, QueueItemType.MembershipClaimStarGem, GemGiftMessage.KeyOf(dateKey));

    /// <summary>The key of today's gift.</summary>
    public static string BuildDailyGiftIdempotencyKey(string seasonId, int day) =>
        DailyGiftMessage.KeyOf(seasonId, day);

    // Claiming. False for what could never be paid.

    public static Task<bool> EnqueueMilestoneClaim(
        string? uid,
        string dailyId,
        List<QuestRewardEntryFb>? previewRewards,
        List<QuestProgressSyncEntryFb>? progressEntries
    ) => Claims.Take(dailyId.Length == 0 ? null : QuestChestMessage.Of(uid, dailyId, previewRewards, progressEntries));

    /// <summary>
    /// Both ids are needed for the key, so one empty id is enough to pass null instead of a
    /// message. A null id throws at once from the call, not through the task, since the method
    /// isn't async.
    /// </summary>
    public static Task<bool> EnqueueQuestSingleClaim(
        string? uid,
        string dailyId,
        string questId,
        List<QuestRewardEntryFb>? previewRewards,
        List<QuestProgressSyncEntryFb>? progressEntries
    ) =>
        Claims.Take(
            dailyId.Length == 0 || questId.Length == 0
                ? null
                : QuestMessage.Of(uid, dailyId, questId, previewRewards, progressEntries)
        );

    /// <param name="signature">Here and below: identifies the set of what is claimed.</param>
    public static Task<bool> EnqueueQuestAllClaim(
        string? uid,
        string dailyId,
        int signature,
        List<QuestRewardEntryFb>? previewRewards,
        List<QuestProgressSyncEntryFb>? progressEntries
    ) =>
        Claims.Take(
            dailyId.Length == 0 ? null : AllQuestsMessage.Of(uid, dailyId, signature, previewRewards, progressEntries)
        );

    /// <summary>
    /// Only the mail's id is checked here. A null account or preview is passed on to the message as
    /// it is.
    /// </summary>
    public static Task<bool> EnqueueMailSingleClaim(
        string? uid,
        string mailId,
        List<QuestRewardEntryFb>? previewRewards
    ) => Claims.Take(mailId.Length == 0 ? null : MailClaimMessage.Of(uid, mailId, previewRewards));

    /// <summary>
    /// Level and signature are not checked, so zero is accepted for both. Only an empty pass id
    /// stops the claim here.
    /// </summary>
    public static Task<bool> EnqueuePassAllClaim(
        string? uid,
        string passId,
        int reachedLevel,
        int signature,
        List<QuestRewardEntryFb>? previewRewards
    ) =>
        Claims.Take(
            passId.Length == 0 ? null : PassClaimMessage.Of(uid, passId, reachedLevel, signature, previewRewards)
        );

    /// <param name="tierOrder">Counted from 1.</param>
    public static Task<bool> EnqueueAchievementTierClaim(
        string? uid,
        string catalogId,
        string achievementId,
        int tierOrder,
        List<QuestRewardEntryFb>? previewRewards
    ) =>
        Claims.Take(
            achievementId.Length == 0 || tierOrder < 1
                ? null
                : AchievementMessage.Of(uid, catalogId, achievementId, tierOrder, previewRewards)
        );

    /// <summary>
    /// There is no single achievement to check, so a message is built in every case, even with a
    /// null catalog. It is of the same class as the message for one tier, so
    /// ResolveAchievementFromServer serves both.
    /// </summary>
    public static Task<bool> EnqueueAchievementAllClaim(
        string? uid,
        string? catalogId,
        int signature,
        List<QuestRewardEntryFb>? previewRewards
    ) => Claims.Take(AchievementMessage.OfAll(uid, catalogId, signature, previewRewards));

    /// <summary>
    /// Gems are required but tickets are not: 100 gems with 0 tickets make a message, while 0 gems
    /// with 5 tickets pass null.
    /// </summary>
    public static Task<bool> EnqueueMembershipStarGemClaim(
        string? uid,
        string dateKey,
        int previewAmount,
        int previewAccelerationTicketAmount
    ) =>
        Claims.Take(
            dateKey.Length == 0 || previewAmount < 1
                ? null
                : GemGiftMessage.Of(uid, dateKey, previewAmount, previewAccelerationTicketAmount)
        );

    /// <summary>
    /// Here both amounts must be at least 1, unlike the membership gift: 50 gems with 0 tickets
    /// pass null.
    /// </summary>
    public static Task<bool> EnqueueSweepTicketPackageDailySupplyClaim(
        string? uid,
        string dateKey,
        int previewStarGemAmount,
        int previewAccelerationTicketAmount
    ) =>
        Claims.Take(
            dateKey.Length == 0 || previewStarGemAmount < 1 || previewAccelerationTicketAmount < 1
                ? null
                : TicketGiftMessage.Of(uid, dateKey, previewStarGemAmount, previewAccelerationTicketAmount)
        );

    /// <summary>
    /// The ids are not looked at here, so an empty list also reaches StarGiftMessage.Of.
    /// </summary>
    public static Task<bool> EnqueueCampaignStarRewardsClaim(string? uid, IEnumerable<string> rewardIds) =>
        Claims.Take(StarGiftMessage.Of(uid, rewardIds));

    /// <summary>
    /// The season must not be empty, but the day is passed on unchecked.
    /// </summary>
    public static Task<bool> EnqueueDailyGiftClaim(string uid, string seasonId, int day) =>
        Claims.Take(seasonId.Length == 0 ? null : DailyGiftMessage.Of(uid, seasonId, day));

    // Answers of the server.

    public static ReconcileOutcome ResolveMilestoneFromServer(
        QueueItem item,
        QuestClaimMilestoneResponse resp,
        ReadTicket asked
    ) => new QuestChestMessage().Settle(item, resp, asked);

    /// <summary>
    /// The new message knows nothing of the claim, so what was claimed has to come from the item.
    /// The caller supplies the ticket, and the outcome tells it whether the claim is done or must
    /// be sent again.
    /// </summary>
    public static ReconcileOutcome ResolveQuestSingleFromServer(
        QueueItem item,
        QuestClaimRewardResponse resp,
        ReadTicket asked
    ) => new QuestMessage().Settle(item, resp, asked);

    public static ReconcileOutcome ResolveQuestAllFromServer(
        QueueItem item,
        QuestClaimAllResponse resp,
        ReadTicket asked
    ) => new AllQuestsMessage().Settle(item, resp, asked);

    public static ReconcileOutcome ResolveMailSingleFromServer(
        QueueItem item,
        MailClaimResponse resp,
        ReadTicket asked
    ) => new MailClaimMessage().Settle(item, resp, asked);

    public static ReconcileOutcome ResolvePassAllFromServer(
        QueueItem item,
        PassClaimAllResponse resp,
        ReadTicket asked
    ) => new PassClaimMessage().Settle(item, resp, asked);

    /// <summary>
    /// Takes the answer for one tier as well as for a whole set, since both are claimed with
    /// AchievementMessage.
    /// </summary>
    public static ReconcileOutcome ResolveAchievementFromServer(
        QueueItem item,
        AchievementStateResponse resp,
        ReadTicket asked
    ) => new AchievementMessage().Settle(item, resp, asked);

    public static ReconcileOutcome ResolveMembershipStarGemFromServer(
        QueueItem item,
        MembershipClaimDailyStarGemResponse resp,
        ReadTicket asked
    ) => new GemGiftMessage().Settle(item, resp, asked);

    public static ReconcileOutcome ResolveSweepTicketPackageDailySupplyFromServer(
        QueueItem item,
        SweepTicketEconomyMutationResponse response,
        ReadTicket asked
    ) => new TicketGiftMessage().Settle(item, response, asked);

    public static ReconcileOutcome ResolveCampaignStarRewardsFromServer(
        QueueItem item,
        CampaignClaimStarRewardsResponse response,
        ReadTicket asked
    ) => new StarGiftMessage().Settle(item, response, asked);

    /// <summary>
    /// The caller gives no ticket, so one is captured here, when the answer has already come. The
    /// other Resolve methods get theirs from the caller.
    /// </summary>
    public static ReconcileOutcome ResolveDailyGiftFromServer(QueueItem item, DailyClaimResponse resp) =>
        new DailyGiftMessage().Settle(item, resp, CaptureReadTicket());

    /// <summary>Takes back what the player was shown. Does nothing for messages that claim nothing.</summary>
    public static void OnClaimDeadLettered(QueueItem item)
    {
        // The pattern also fails on null, so an item without a known message is skipped. The
        // undoing is not awaited, so it may still be running when this method returns.
        if (Messages.Of(item) is { IsClaim: true } claim)
            claim.Undo(item).Watch("taking a claim back");
    }
}
