namespace Server;

/// <summary>Decides whether a player has reached the point at which a package is offered.</summary>
static class OfferMoments
{
    /// <summary>
    /// How often the player has returned to the camp. The player is in the camp when this is asked, so open runs have
    /// ended too, even if their end hasn't been reported.
    /// </summary>
    public static int Returns(Account account)
    {
        Journey journey = Journey.Of(account);
        return journey.clearCount + journey.deathCount + journey.runs.Count;
    }

    public static bool HasCome(Account account, CampOffer offer, IapLimitedOfferSyncRequest asked) =>
        offer.when switch
        {
            // Players who have skipped the tutorials get the offer after their first run.
            OfferMoment.HeroLesson => account.Get<SaveSnapshotTutorialFlags>().heroPickUpTutorialDone
                || Returns(account) > 0,
            OfferMoment.Return => Returns(account) >= offer.from,
            OfferMoment.StageCleared => Campaign.HighestNormal(account) + 1 >= offer.from,
            OfferMoment.Fall => account
                .Get<EndedRuns>()
                .runs.Exists(run =>
                    run.state == RunState.Lost
                    && (!Campaign.IsFirstChapter(run.route) || run.route.stageIndex + 1 >= offer.from)
                ),
            OfferMoment.FewCatalystStones => account
                .Content.All<PrizeBoard>()
                .Any(board =>
                    board.At(account.NowMs).Id == asked.pickupReplenishmentBannerId && IsTooDear(account, board)
                ),
            OfferMoment.FewCrystalStones => asked.commerceWorkCompleted
                && Rewards.CountOf(account, ItemIDType.CrystalStone) < offer.from,
            OfferMoment.ShopOpened => asked.ticketReplenishmentRequested,
        };

    static bool IsTooDear(Account account, PrizeBoard board)
    {
        int drawn = account.Get<PrizeBoards>().drawn.GetValueOrDefault(board.At(account.NowMs).Id)?.Count ?? 0;
        return Rewards.CountOf(account, board.paidWith) < board.prices[drawn];
    }
}
