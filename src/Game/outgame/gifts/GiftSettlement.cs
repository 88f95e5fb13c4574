using Engine;
using OutGame.Backend;

/// <summary>
/// Takes over what the server says about a claim, whether <see cref="GiftClaim"/> or <see cref="DailyGiftMessage"/> has
/// sent it. Each makes one of these when it asks.
/// </summary>
sealed class GiftSettlement(string season)
{
    readonly string _askedOn = DailyResetPolicy.DayKey();

    public void Pay(DailyClaimResponse answer)
    {
        // A repeated answer may come a day later, when the next gift can already be claimed.
        if (answer.statusAfterClaim is not { canClaimToday: true })
            MarkTaken();
        DailyService.InvalidateDailyGiftCachesPublic(season);
        if (answer.statusAfterClaim is { } now)
            SaveLoadDataManager.Instance.ApplyDailyGiftServerCache(
                season,
                now.currentDay,
                now.lastClaimDate,
                now.claimedIndices,
                save: true
            );
        if (answer.deliveredToMail)
            MailService.InvalidateInboxCachePublic();
        else
            ReadCounts(answer.rewards.Select(static reward => reward.itemId));
    }

    /// <summary>The player has the gift, perhaps from another device.</summary>
    public void MarkTaken() => Game.Own<TakenGifts>().MarkPaid(season, _askedOn);

    /// <summary>
    /// Asks the server how much the player has of these now: the answer to a claim only tells what it gave.
    /// </summary>
    public static void ReadCounts(IEnumerable<string> rewards) =>
        RewardSettlement.RecoverAuthority(
            RewardSettlement.DomainsOf([
                .. rewards.Select(static name => new RewardSettlement.Entry(
                    name,
                    Count: 1,
                    Channel: "",
                    FinalCount: -1
                )),
            ])
        );
}
