using System.Globalization;
using OutGame.Backend;
using static OutGame.Backend.RewardSettlement;
using Payload = OutGame.Backend.DurableOutboundQueue.CampaignClaimStarRewardsPayload;

/// <summary>
/// Claims gems for stars of the campaign. They are shown as owned only once the server has paid them.
/// </summary>
sealed class StarGiftMessage : ClaimMessage<Payload, CampaignClaimStarRewardsResponse>
{
    /// <param name="ids">In their order, each only once.</param>
    public static string KeyOf(List<string> ids)
    {
        uint hash = StableHash.Of(string.Concat(ids.Select(static id => id + "|")));
        return string.Create(CultureInfo.InvariantCulture, $"claim:campaignStars:{ids.Count}:{hash:x8}");
    }

    public static QueueItem? Of(string? uid, IEnumerable<string> rewardIds)
    {
        List<string> ids =
        [
            .. rewardIds.Where(static id => !string.IsNullOrWhiteSpace(id)).Distinct().Order(StringComparer.Ordinal),
        ];
        return ids.Count == 0
            ? null
            : QueueItem.Of(uid, QueueItemType.CampaignClaimStarRewards, KeyOf(ids), new Payload { rewardIds = ids });
    }

    public override ClaimVerdict Settle(QueueItem item, CampaignClaimStarRewardsResponse answer, ReadTicket asked)
    {
        if (answer.ok && !IsWhole(answer))
            return ClaimVerdict.Retry;
        ClaimVerdict verdict = VerdictOf(answer.ok, answer.idempotent || answer.claimedRewardIds is not { Count: > 0 });
        bool isOld = answer.idempotent || IsProtectedFromRead(WalletBarrierKey(ClaimPendingOverlay.StarGem), asked);
        bool isOfNow = Claims.Has(item.uid, one => one == item),
            isNews = verdict == ClaimVerdict.Committed || answer.idempotent && item.WasTriedBefore();
        Finish(item, verdict, Write);
        if (isNews && isOfNow)
            Claims.TellStars(item.uid, answer.rewardAmount);
        return verdict;

        void Write()
        {
            // A repeated answer doesn't know the stages that were cleared since the first one.
            CampaignProgressService.Take(answer.campaignProgress, answer.idempotent ? default : asked);
            if (answer.ok)
                TakeGems(answer, isOld);
        }
    }

    /// <param name="isOld">The answer tells how many gems there were, not how many there are.</param>
    public static void TakeGems(CampaignClaimStarRewardsResponse answer, bool isOld) =>
        ApplyConfirmed(
            [Entry.Of(ItemIDType.StarGem, answer.newStarGemBalance, answer.rewardAmount)],
            freshGrant: !isOld
        );

    protected override async Task<ExecuteResult> Send(QueueItem item, Payload said, CancellationToken ct)
    {
        if (said.rewardIds.Count == 0)
            return ExecuteResult.DeadLetter;
        // The server must first know of all clears, or it would refuse to pay for their stars.
        bool areClearsKnown = await CampaignProgressService.SynchronizeLegacyHnscIfNeededAsync(ct);
        if (!areClearsKnown)
            return ExecuteResult.Retry;
        return await base.Send(item, said, ct);
    }

    protected override Task<CampaignClaimStarRewardsResponse> Ask(QueueItem item, Payload said, CancellationToken ct) =>
        BackendClients.Campaign.ClaimStarRewardsAsync(
            new() { idempotencyKey = item.idempotencyKey, rewardIds = said.rewardIds },
            ct
        );

    /// <summary>The gifts count as taken only as long as the claim waits, so they can be taken again.</summary>
    protected override void Reread(QueueItem item) { }

    /// <summary>Whether a granted claim tells everything that it must, without contradictions.</summary>
    static bool IsWhole(CampaignClaimStarRewardsResponse answer) =>
        answer is { campaignProgress: not null, claimedRewardIds: { } ids, newStarGemBalance: >= 0 }
        && (ids.Count == 0 ? answer.rewardAmount == 0 : answer is { newStarGemBalance: > 0, rewardAmount: > 0 });
}
