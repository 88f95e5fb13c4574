/// <summary>Measures how often each price of a karma card is offered.</summary>
static class PriceShares
{
    /// <summary>As many levels as a long run brings.</summary>
    const int Levels = 12;

    /// <summary>What a player sees before he asks for other cards.</summary>
    public const int CardsOnAPage = 3;

    /// <summary>In percent. Beyond that, one price seems to be the only one.</summary>
    const double MostOfOne = 12;

    [Trial(
        "--prices",
        "draws the karma cards of so many runs for each hero, takes one card of each offer, and checks that no "
            + "price comes far more often than others"
    )]
    public static int Run(int runs = 100, int seed = 1)
    {
        using GameDriver driver = GameDriver.Start("ground");
        KarmaCardCatalog catalog = KarmaCardCatalog.Of(driver.Content);
        // Some prices take blessings or change them, and most heroes have some.
        SaveLoadDataManager.Instance.Runtime.bingo3x3[0] = "laid";
        var chance = new Random(seed);
        Dictionary<string, double> normal = Shares(catalog, catalog.normalProfile!, runs, chance),
            hard = Shares(catalog, catalog.hellProfile!, runs, chance);
        Trials.Tell(
            new
            {
                runs,
                seed,
                normal,
                hard,
            }
        );
        return normal.Values.Concat(hard.Values).Max() <= MostOfOne ? 0 : 1;
    }

    /// <summary>The kind of a price, which is the same for all three grades.</summary>
    public static string NameOf(string effect) => effect.Replace("KarmaNegative", "").Split("Effect")[0];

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
        SaveLoadDataManager.InventoryRuntime bag = SaveLoadDataManager.Instance.Runtime.inventory;
        for (int level = 1; level <= Levels; level++)
        {
            // What can't be paid isn't offered, and some heroes have spent all.
            (bag.gold, bag.keys, bag.pickaxes) = (chance.Next(31), chance.Next(5), chance.Next(10));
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
                seen.Add(NameOf(card.NegativeEffectId));
            OptimisticKarmaOfferBuilder.BuiltCard taken = offer[chance.Next(Math.Min(CardsOnAPage, offer.Count))];
            gains.Add(taken.PositiveEffectId);
            prices.Add(taken.NegativeEffectId);
        }
    }
}
