using Engine;
using OutGame.Backend;

/// <summary>
/// Takes over what the server says about a claim, whether <see cref="GiftClaim"/> or <see cref="DailyGiftMessage"/> has
/// sent it.
/// </summary>
static class GiftSettlement
{
    /// <param name="takenOn">The day on which the player has taken it, which may be over by now.</param>
    public static void Pay(string season, string takenOn, DailyClaimResponse answer)
    {
        // First, since whoever hears of the payment reads the season anew.
        DailyService.InvalidateDailyGiftCachesPublic(season);
        Game.Own<TakenGifts>().MarkPaid(season, takenOn, answer.statusAfterClaim);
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
