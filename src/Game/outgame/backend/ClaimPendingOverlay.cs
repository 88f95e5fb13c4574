/*
 * Maps the answer to a claimed reward onto a ReconcileOutcome. There is one Resolve method for
 * each kind of claim, because the answers have different types, but all of them read only ok and
 * leave the decision to End. Nothing is stored or shown here, and the queued item passes through
 * unused.
 */
namespace OutGame.Backend;

/// <summary>Shows a reward as taken before the server has answered. So far nobody takes one that way, and an answer only ends its item.</summary>
public static class ClaimPendingOverlay
{
    /// <summary>
    /// A type of its own: ExchangePendingOverlay has an enum with the same names and numbers, but
    /// one can't be assigned to the other without a cast.
    /// </summary>
    public enum ReconcileOutcome
    {
        Committed = 0,
        AlreadyDone = 1,
        Rejected = 2,
        Retry = 3,
    }

    public static ReconcileOutcome ResolveMilestoneFromServer(QueueItem item, QuestClaimMilestoneResponse resp) => End(resp.ok);
    public static ReconcileOutcome ResolveQuestSingleFromServer(QueueItem item, QuestClaimRewardResponse resp) => End(resp.ok);
    public static ReconcileOutcome ResolveQuestAllFromServer(QueueItem item, QuestClaimAllResponse resp) => End(resp.ok);
    public static ReconcileOutcome ResolveMailSingleFromServer(QueueItem item, MailClaimResponse resp) => End(resp.ok);
    public static ReconcileOutcome ResolvePassAllFromServer(QueueItem item, PassClaimAllResponse resp) => End(resp.ok);
    public static ReconcileOutcome ResolveAchievementFromServer(QueueItem item, AchievementStateResponse resp) => End(resp.ok);
    public static ReconcileOutcome ResolveMembershipStarGemFromServer(QueueItem item, MembershipClaimDailyStarGemResponse resp) => End(resp.ok);
    public static ReconcileOutcome ResolveSweepTicketPackageDailySupplyFromServer(QueueItem item, SweepTicketEconomyMutationResponse response) => End(response.ok);
    public static ReconcileOutcome ResolveCampaignStarRewardsFromServer(QueueItem item, CampaignClaimStarRewardsResponse response) => End(response.ok);
    public static ReconcileOutcome ResolveDailyGiftFromServer(QueueItem item, DailyClaimResponse resp) => End(resp.ok);

    /// <summary>The reward never came.</summary>
    public static void OnClaimDeadLettered(QueueItem item) { }

    /// <summary>
    /// True gives Committed and false gives Rejected, so the other two outcomes are never returned
    /// by this class.
    /// </summary>
    static ReconcileOutcome End(bool isGranted) => isGranted ? ReconcileOutcome.Committed : ReconcileOutcome.Rejected;
}
