using Engine;
using static OutGame.Backend.DurableOutboundQueue;

namespace OutGame.Backend;

/// <summary>
/// Reads the true state from the server when a claim has not ended as the player was shown. Nobody waits for that. If
/// it fails, the next screen that needs the data reads it.
/// </summary>
static class ClaimResyncs
{
    public static void Quests()
    {
        Try(DailyQuestManager.Instance.SyncAsync);
        RewardSettlement.RecoverAuthority(RewardSettlement.Domain.Wallet);
    }

    /// <summary>Reads all counts that the rewards of a mail may have changed.</summary>
    public static void Mail() => Try(ReadRewards);

    public static void Inbox() =>
        Try(async () =>
        {
            MailService.InvalidateInboxCachePublic();
            try
            {
                await MailService.GetInboxAsync(forceRefresh: true);
            }
            finally
            {
                ClaimPendingOverlay.NotifyChanged();
            }
        });

    /// <param name="isPaid">If so, the answer has told the new counts, and only the pass itself is read.</param>
    public static void Pass(QueueItem item, bool isPaid) =>
        Try(async () =>
        {
            if (!isPaid)
                await ReadRewards();
            PassClaimAllPayload? said = item.Payload<PassClaimAllPayload>();
            if (said?.passId is { Length: > 0 } pass)
                await PassService.GetBattlePassDetailAsync(pass, forceRefresh: true);
            if (!isPaid && said?.previewRewards.Exists(static reward => IsLegacyStone(reward.itemId)) == true)
                await StoneManager.Instance.SyncFromServerAsync(markNewInventoryPin: false);
        });

    /// <summary>Reads everything that a gift may have changed, since it may have been paid all the same.</summary>
    public static void DailyGift(string season) =>
        Try(async () =>
        {
            RewardSettlement.RecoverAuthority(RewardSettlement.ReplayRecoveryDomains);
            await DailyService.GetDailyGiftStatusAsync(season, forceRefresh: true);
        });

    /// <summary>Called when a claim was given up.</summary>
    public static void AfterLoss(QueueItem item)
    {
        switch (item.type)
        {
            case QueueItemType.QuestClaimMilestone or QueueItemType.QuestClaimSingle or QueueItemType.QuestClaimAll:
                Quests();
                break;
            case QueueItemType.MailClaimSingle:
                Inbox();
                break;
            case QueueItemType.PassClaimAll:
                Pass(item, isPaid: false);
                break;
            case QueueItemType.MembershipClaimStarGem:
                Try(() => ShopManager.Instance.RefreshDailyStarGemStatusAsync());
                break;
            case QueueItemType.SweepTicketClaimPackageDailySupply:
                Try(() => ShopManager.Instance.Tickets.Read());
                break;
            case QueueItemType.DailyGiftClaim:
                DailyGift(item.Payload<DailyGiftClaimPayload>()?.seasonId ?? "");
                break;
        }
    }

    static Task ReadRewards()
    {
        BackendClients.InvalidateRewardAuthorityReadCaches(wallet: true, character: true, inventory: true);
        return MailService.SyncServerSideRewardsAsync(silentBalances: true);
    }

    static bool IsLegacyStone(string reward) =>
        reward.Replace("_", "").Replace("-", "").Replace(" ", "").Trim().ToLowerInvariant()
            is "5004"
                or "5005"
                or "5006"
                or "awakenedlegacystone"
                or "eternallegacystone"
                or "mythiclegacystone"
                or "legacystoneunique"
                or "legacystonelegend"
                or "legacystonemythic";

    static void Try(Func<Task> sync) => _ = Begin(sync);

    /// <summary>Starts at once. A failure is only logged.</summary>
    static async Task Begin(Func<Task> sync)
    {
        try
        {
            await sync();
        }
        catch (Exception problem)
        {
            Log.Info(
                $"[ClaimPendingOverlay] nothing could be read after a claim: {problem.GetType().Name}: "
                    + $"{problem.Message}"
            );
        }
    }
}
