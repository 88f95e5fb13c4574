using System.Globalization;

/// <summary>
/// Draws the cards of a level. The same contract, level and hero give the same cards on every device and after every
/// start. So the game can show cards without asking the server, which can still check them later. Even one random
/// number more or less would change the offers of runs in progress.
/// </summary>
/// <remarks>
/// A run keeps the version of the algorithm with which it began. Version 2 draws gains by their weights, version 3 by
/// their grades. In both a card costs health, unless the stage has prices of its own. Version 4 draws the prices from
/// the profile of the run's mode; classic runs do the same under the name of version 5.
/// </remarks>
public static partial class OptimisticKarmaOfferBuilder
{
    public const string ClientAlgorithmVersionV2 = "karma.optimistic.v2",
        ClientAlgorithmVersionV3 = "karma.optimistic.v3";
    public const string ClientAlgorithmVersionV4 = KarmaRngContract.CurrentAlgorithm,
        ClientAlgorithmVersionV5 = "karma.optimistic.v5";

    const string FixedNegativeEffectIdPrefix = nameof(KarmaNegativeMaxHpReductionEffect) + "_G";
    const int MostCards = 6;

    public static string GetClientAlgorithmVersion(GameModeType mode) =>
        mode == GameModeType.Classic ? ClientAlgorithmVersionV5 : ClientAlgorithmVersionV4;

    public static bool UsesModeProfile(string? algorithmVersion) =>
        algorithmVersion is ClientAlgorithmVersionV4 or ClientAlgorithmVersionV5;

    public static bool IsSupportedAlgorithmVersion(string? algorithmVersion) =>
        algorithmVersion is ClientAlgorithmVersionV2 or ClientAlgorithmVersionV3 || UsesModeProfile(algorithmVersion);

    public static bool IsLatestCatalogVersion(string? catalogVersion) =>
        catalogVersion == KarmaRngContract.CurrentCatalog;

    /// <summary>The curse that takes health: the price of a card when no other curse can be drawn.</summary>
    public static string GetFixedNegativeEffectId(int grade) =>
        FixedNegativeEffectIdPrefix + (char)('0' + Math.Clamp(grade, 1, 3));

    public static BuildResult Build(BuildInputs? inputs)
    {
        if (inputs is not { AllPositives: { } gains })
            return new() { SeedSource = "unbuildable", BailReason = "null inputs" };
        return new Drawing(inputs, gains).Build();
    }

    /// <summary>Eight digits that stand for these cards in this order.</summary>
    public static string ComputeKarmaCardsHash(IReadOnlyList<BuiltCard>? cards)
    {
        if (cards is not { Count: > 0 })
            return "00000000";
        string text = string.Join(
            '\n',
            cards.Select(card =>
                string.Create(
                    CultureInfo.InvariantCulture,
                    $"{card.PositiveEffectId}|{card.NegativeEffectId}|{card.Grade}|{card.RewardBlessItemId}|"
                        + $"{string.Join(',', (card.RewardBlessTags ?? []).Order(StringComparer.Ordinal))}"
                )
            )
        );
        return StableHash.Of(text).ToString("x8", CultureInfo.InvariantCulture);
    }

    /// <summary>
    /// Gives numbers from 0 to below 1. The generator is known as Mulberry32, so a server can draw them too.
    /// </summary>
    public static Func<double> CreateSeededRng(uint seed)
    {
        const uint Stride = 1831565813;
        uint state = seed == 0 ? Stride : seed;
        return () =>
        {
            state = unchecked(state + Stride);
            return Mix(state) / (double)(1L << 32);
        };

        static uint Mix(uint number)
        {
            unchecked
            {
                number = (number ^ number >> 15) * (number | 1);
                number ^= number + (number ^ number >> 7) * (number | 61);
                return number ^ number >> 14;
            }
        }
    }
}
