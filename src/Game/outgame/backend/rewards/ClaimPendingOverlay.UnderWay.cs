using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>Tells which rewards were claimed, but not answered by the server yet.</summary>
public static partial class ClaimPendingOverlay
{
    /// <summary>How many of these will come from rewards that were claimed since the game was started.</summary>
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
                ),
        ];

    /// <summary>
    /// Only knows letters that were claimed since the game was started. For earlier ones, the server's list tells it.
    /// </summary>
    public static bool HasPendingMailSingle(string? uid, string mailId) =>
        Claims.Has(uid, QueueItemType.MailClaimSingle, MailClaimMessage.KeyOf(mailId));

    // These also know rewards that were claimed before the game was started.

    public static bool HasPendingSweepTicketPackageDailySupply(string uid, string dateKey) =>
        DurableOutboundQueue.HasPending(
            uid,
            QueueItemType.SweepTicketClaimPackageDailySupply,
            TicketGiftMessage.KeyOf(dateKey)
        );

    public static bool HasPendingDailyGiftClaim(string? uid, string seasonId, int day) =>
        DurableOutboundQueue.HasPending(uid, QueueItemType.DailyGiftClaim, DailyGiftMessage.KeyOf(seasonId, day));
}
