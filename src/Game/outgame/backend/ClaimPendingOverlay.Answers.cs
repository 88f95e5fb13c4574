/*
 * Turns the server's answer to a claim into a ReconcileOutcome. Each Resolve method takes the
 * queued item and the answer of one kind of claim, and passes only the answer's ok to Judge. The
 * item is neither read nor changed, and no state is kept, so the calls need no order.
 */
namespace OutGame.Backend;

/// <summary>What the server's answer makes of a claim. So far it only ends its item.</summary>
public static partial class ClaimPendingOverlay
{
    /// <summary>
    /// The numbers are written out, so moving a name doesn't change its value. Committed is 0 and
    /// thus also what a variable of this type holds before it is set.
    /// </summary>
    public enum ReconcileOutcome
    {
        Committed = 0,
        AlreadyDone = 1,
        Rejected = 2,
        Retry = 3,
    }

    public static ReconcileOutcome ResolveMilestoneFromServer(QueueItem item, QuestClaimMilestoneResponse resp) => Judge(resp.ok);
    public static ReconcileOutcome ResolveQuestSingleFromServer(QueueItem item, QuestClaimRewardResponse resp) => Judge(resp.ok);
    public static ReconcileOutcome ResolveQuestAllFromServer(QueueItem item, QuestClaimAllResponse resp) => Judge(resp.ok);
    public static ReconcileOutcome ResolveMailSingleFromServer(QueueItem item, MailClaimResponse resp) => Judge(resp.ok);
    public static ReconcileOutcome ResolvePassAllFromServer(QueueItem item, PassClaimAllResponse resp) => Judge(resp.ok);
    /// <summary>
    /// Whatever else this answer tells about achievements isn't taken over here; only its ok
    /// counts.
    /// </summary>
    public static ReconcileOutcome ResolveAchievementFromServer(QueueItem item, AchievementStateResponse resp) => Judge(resp.ok);
    public static ReconcileOutcome ResolveMembershipStarGemFromServer(QueueItem item, MembershipClaimDailyStarGemResponse resp) => Judge(resp.ok);
    public static ReconcileOutcome ResolveSweepTicketPackageDailySupplyFromServer(QueueItem item, SweepTicketEconomyMutationResponse response) => Judge(response.ok);
    public static ReconcileOutcome ResolveCampaignStarRewardsFromServer(QueueItem item, CampaignClaimStarRewardsResponse response) => Judge(response.ok);
    public static ReconcileOutcome ResolveDailyGiftFromServer(QueueItem item, DailyClaimResponse resp) => Judge(resp.ok);

    /// <summary>The reward never came.</summary>
    public static void OnClaimDeadLettered(QueueItem item) { }

    /// <summary>
    /// Knows no reason for a refusal, so each one becomes Rejected; AlreadyDone and Retry don't
    /// come from here.
    /// </summary>
    static ReconcileOutcome Judge(bool isGranted) => isGranted ? ReconcileOutcome.Committed : ReconcileOutcome.Rejected;
}
