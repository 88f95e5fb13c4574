/// <summary>Measures how often each price of a karma card is offered.</summary>
static class PriceShares
{
    /// <summary>As many levels as a long run brings.</summary>
    const int Levels = 12;

    /// <summary>What a player sees before he asks for other cards.</summary>
    const int CardsOnAPage = 3;

    [Trial(
        "--prices",
        "draws the karma cards of so many runs for each hero, takes one card of each offer, and reports what share of "
            + "the cards has which price"
    )]
    public static int Run(int runs = 100, int seed = 1)
    {
        using GameDriver driver = GameDriver.Start("ground");
        KarmaCardCatalog catalog = KarmaCardCatalog.Of(driver.Content);
        var chance = new Random(seed);
        Trials.Tell(
            new
            {
                runs,
                seed,
                normal = Shares(catalog, catalog.normalProfile!, runs, chance),
                hard = Shares(catalog, catalog.hellProfile!, runs, chance),
            }
        );
        return 0;
    }

    static Dictionary<string, double> Shares(
        KarmaCardCatalog catalog,
        KarmaModeProfile profile,
        int runs,
        Random chance
    )
    {
        var seen = new Tally();
        foreach (PlayerType hero in Enum.GetValues<PlayerType>().Where(static one => one != PlayerType.Total))
            for (int run = 0; run < runs; run++)
                Play(catalog, profile, hero, chance, seen);
        double all = seen.Values.Sum();
        return seen.OrderByDescending(static price => price.Value)
            .ToDictionary(static price => price.Key, price => Math.Round(100 * price.Value / all, 1));
    }

    static void Play(KarmaCardCatalog catalog, KarmaModeProfile profile, PlayerType hero, Random chance, Tally seen)
    {
        var contract = new KarmaRngContract
        {
            seed = chance.Next(1, int.MaxValue),
            catalogVersion = KarmaRngContract.CurrentCatalog,
            algorithmVersion = KarmaRngContract.CurrentAlgorithm,
        };
        HashSet<string> gains = [],
            prices = [];
        for (int level = 1; level <= Levels; level++)
        {
            List<OptimisticKarmaOfferBuilder.BuiltCard> offer = OptimisticKarmaOfferBuilder
                .Build(
                    new()
                    {
                        Contract = contract,
                        KarmaLevel = level,
                        PlayerType = hero,
                        AllPositives = catalog.GetAllPositives(),
                        AcquiredPositiveIds = gains,
                        AcquiredNegativeIds = prices,
                        ResolveGroupId = catalog.GetGroupId,
                        IsPairAllowed = KarmaCardPairingRules.IsPairAllowed,
                        ModeProfile = profile,
                    }
                )
                .Cards;
            foreach (OptimisticKarmaOfferBuilder.BuiltCard card in offer.Take(CardsOnAPage))
                seen.Add(card.NegativeEffectId.Replace("KarmaNegative", "").Split("Effect")[0]);
            OptimisticKarmaOfferBuilder.BuiltCard taken = offer[chance.Next(Math.Min(CardsOnAPage, offer.Count))];
            gains.Add(taken.PositiveEffectId);
            prices.Add(taken.NegativeEffectId);
        }
    }
}
