using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>Rewards that were taken and aren't answered yet.</summary>
public static partial class ClaimPendingOverlay
{
    /// <summary>What the rewards that were taken since the game began will still bring.</summary>
    public static int GetPendingCurrency(string itemId) => Claims.WorthOf(AuthRuntimeContext.Uid, itemId);

    public static int GetPendingStarGem() => GetPendingCurrency(StarGem);

    public static int GetPendingAccelerationTicket() => GetPendingCurrency(AccelerationTicket);

    public static HashSet<string> GetPendingCampaignStarRewardIds() =>
        [
            .. DurableOutboundQueue
                .SnapshotForUid(AuthRuntimeContext.Uid)
                .Where(static item => item.type == QueueItemType.CampaignClaimStarRewards)
                .SelectMany(static item =>
                    item.Payload<DurableOutboundQueue.CampaignClaimStarRewardsPayload>()?.rewardIds ?? []
                )
                .Where(static id => !string.IsNullOrWhiteSpace(id)),
        ];

    /// <summary>
    /// Counts only mails that were taken since the game began. Of earlier ones the server has told the screen.
    /// </summary>
    public static bool HasPendingMailSingle(string? uid, string mailId) =>
        Claims.Has(uid, QueueItemType.MailClaimSingle, ClaimKeys.Mail(mailId));

    // These also count rewards that were taken before the game began.

    public static bool HasPendingSweepTicketPackageDailySupply(string uid, string dateKey) =>
        DurableOutboundQueue.HasPending(
            uid,
            QueueItemType.SweepTicketClaimPackageDailySupply,
            ClaimKeys.SweepTickets(dateKey)
        );

    public static bool HasPendingDailyGiftClaim(string? uid, string seasonId, int day) =>
        DurableOutboundQueue.HasPending(uid, QueueItemType.DailyGiftClaim, ClaimKeys.DailyGift(seasonId, day));
}
