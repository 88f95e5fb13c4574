/*
 * Checks the builder that draws karma card offers, using the real card catalog of a started game.
 * The tests on drawing fill a request through Asked, change single fields of it and hand it to
 * Build, then look at the cards, the hash, the seed source or the reason for an empty offer. The
 * others call the number generator and the hash directly and compare them with fixed values. The
 * catalog is read from the running game, so the driver has to live as long as the test does.
 */
using Engine;
using Xunit;
using static OptimisticKarmaOfferBuilder;

/// <summary>Runs in progress and the server count on every one of these draws.</summary>
public sealed class OptimisticKarmaOfferBuilderTests : IDisposable
{
    /// <summary>
    /// The test framework makes a new object of this class for each case, so no case sees the game
    /// of another.
    /// </summary>
    readonly GameDriver _ground = GameDriver.Start("ground");

    KarmaCardCatalog Catalog => _ground.Find<KarmaManager>().cardCatalog;

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void Ten_thousand_offers_hold_six_cards_and_no_forbidden_pair()
    {
        // A fixed seed gives the same ten thousand requests each time, so a failing offer can be
        // drawn again.
        var chance = new SeededChance(5);
        string[] gains = [.. Catalog.GetAllPositives().Select(gain => gain.EffectId)],
            prices = [.. Catalog.GetAllNegatives().Select(price => price.EffectId)];
        for (int i = 0; i < 10_000; i++)
        {
            BuildInputs asked = Asked(
                ClientAlgorithmVersionV4,
                seed: chance.Next(1, int.MaxValue),
                level: chance.Next(1, 12)
            );
            asked.PlayerType = chance.Pick(Enum.GetValues<PlayerType>());
            asked.ModeProfile = i % 2 == 0 ? Catalog.normalProfile : Catalog.hellProfile;
            // The same id may be picked twice and the set keeps it once, so he can own fewer than
            // the number drawn.
            asked.AcquiredPositiveIds = Enumerable
                .Range(0, chance.Next(0, 10))
                .Select(_ => chance.Pick(gains))
                .ToHashSet();
            asked.AcquiredNegativeIds = Enumerable
                .Range(0, chance.Next(0, 5))
                .Select(_ => chance.Pick(prices))
                .ToHashSet();
            BuildResult offer = Build(asked);
            // A gain or a price that came twice would push one of the distinct counts below six.
            Assert.Equal(
                (6, 6, 6),
                (
                    offer.Cards.Count,
                    offer.Cards.DistinctBy(card => card.PositiveEffectId).Count(),
                    offer.Cards.DistinctBy(card => card.NegativeEffectId).Count()
                )
            );
            foreach (BuiltCard card in offer.Cards)
                Assert.True(
                    KarmaCardPairingRules.IsPairAllowed(card.PositiveEffectId, card.NegativeEffectId)
                        && !asked.AcquiredPositiveIds.Contains(card.PositiveEffectId)
                        && !asked.AcquiredNegativeIds.Contains(card.NegativeEffectId),
                    $"{card}"
                );
        }
    }

    [Theory]
    [InlineData(1, 0.6270739405881613, 0.002735721180215478)]
    [InlineData(0, 0.0003297457005828619, null)]
    public void The_same_seed_draws_the_same_numbers_for_ever(uint seed, double first, double? second)
    {
        // The function keeps its state between calls, so the second call gives the next number of
        // the row. The numbers are compared without tolerance: even a change in the order of the
        // arithmetic can fail here.
        Func<double> draw = CreateSeededRng(seed);
        Assert.Equal(first, draw());
        // Seed 0 has no second number to compare, so only its first is checked.
        if (second is { } next)
            Assert.Equal(next, draw());
    }

    [Fact]
    public void The_order_of_its_cards_changes_the_hash_of_an_offer_and_that_of_their_tags_does_not()
    {
        BuiltCard one = new("a", "b", 1, 7, ["x", "y"]),
            two = new("c", "d", 2);
        // The copy differs from the first card in nothing but the order of its tags, so a hash
        // that didn't sort them out would change.
        Assert.Equal(
            ComputeKarmaCardsHash([one, two]),
            ComputeKarmaCardsHash([one with { RewardBlessTags = ["y", "x"] }, two])
        );
        Assert.NotEqual(ComputeKarmaCardsHash([one, two]), ComputeKarmaCardsHash([two, one]));
        Assert.Equal("00000000", ComputeKarmaCardsHash([]));
        // Without any text, the hash is the number from which it starts.
        Assert.Equal(0x811c9dc5, StableHash.Of(""));
    }

    /// <summary>
    /// How runs that began with an earlier version draw. A change here changes the offers of runs in progress.
    /// </summary>
    [Theory]
    [InlineData(ClientAlgorithmVersionV2, "authoritativeSeed")]
    [InlineData(ClientAlgorithmVersionV3, "authoritativeSeed")]
    [InlineData(ClientAlgorithmVersionV4, "authoritativeSeed")]
    [InlineData("karma.optimistic.v9", "legacyStableHash")]
    public void Each_version_draws_in_its_own_way(string version, string source)
    {
        // Both offers are built from requests of their own with equal contents. Equal hashes show
        // that nothing left over from the first draw reaches the second.
        BuildResult offer = Build(Asked(version)),
            again = Build(Asked(version));
        Assert.Equal((source, offer.CardsHash, 6), (offer.SeedSource, again.CardsHash, offer.Cards.Count));
        // Of the four versions only V4 gives false here, which asks for at least one card whose
        // price isn't the fixed one of its grade. The unknown v9 is held to the same rule as V2
        // and V3.
        bool isOld = version is ClientAlgorithmVersionV2 or ClientAlgorithmVersionV3 or "karma.optimistic.v9";
        // Only versions with a profile know curses. The cards of others cost health.
        Assert.Equal(
            isOld,
            offer.Cards.TrueForAll(card => card.NegativeEffectId == GetFixedNegativeEffectId(card.Grade))
        );
    }

    [Fact]
    public void New_cards_come_only_in_runs_that_know_them()
    {
        const string New = "KarmaPositiveFixedAttackSpeedConvertToAttackEffect_G1";
        BuildInputs asked = Asked(ClientAlgorithmVersionV4);
        // With a single gain in the pool there can be only one card, so whatever comes out must be
        // the new one.
        asked.AllPositives = Catalog.GetAllPositives().FindAll(gain => gain.EffectId == New);
        Assert.Equal(New, Assert.Single(Build(asked).Cards).PositiveEffectId);
        // Only the catalog version of the run changes. The one gain is then left out, the pool is
        // empty, and the builder answers with a reason and no cards instead of throwing.
        asked.Contract.catalogVersion = "v2.2026-06-13";
        Assert.Equal(
            ("empty positive pool pos=0 playerType=Warrior", 0),
            (Build(asked).BailReason, Build(asked).Cards.Count)
        );
    }

    /// <summary>A profile that has no curse left gives its fallback once, and then no more cards.</summary>
    [Fact]
    public void Without_curses_there_are_fewer_cards()
    {
        BuildInputs asked = Asked(ClientAlgorithmVersionV5);
        // The profile is new and holds nothing but the fallbacks of the normal one. They give one
        // price for each of the three grades, so the offer ends at three cards.
        asked.ModeProfile = new() { exhaustedFallbacks = Catalog.normalProfile.exhaustedFallbacks };
        Assert.Equal(
            [
                "KarmaNegativeMaxHpReductionEffect_G1",
                "KarmaNegativeMaxHpReductionEffect_G2",
                "KarmaNegativeMaxHpReductionEffect_G3",
            ],
            Build(asked).Cards.Select(card => card.NegativeEffectId).Order()
        );
        // A limit below the three possible cards has to hold for fallbacks too.
        asked.MaxCardCount = 2;
        Assert.Equal(2, Build(asked).Cards.Count);
    }

    /// <summary>
    /// A request of a new run that owns nothing yet and knows the current catalog. Each call makes
    /// a new object, so a test may replace fields without changing another request.
    /// </summary>
    BuildInputs Asked(string version, long seed = 77, int level = 1) =>
        new()
        {
            RunId = "run",
            KarmaLevel = level,
            PlayerType = PlayerType.Warrior,
            Contract = new()
            {
                seed = seed,
                catalogVersion = KarmaRngContract.CurrentCatalog,
                algorithmVersion = version,
            },
            AllPositives = Catalog.GetAllPositives(),
            ResolveGroupId = Catalog.GetGroupId,
            IsPairAllowed = KarmaCardPairingRules.IsPairAllowed,
            ModeProfile = Catalog.normalProfile,
        };
}
