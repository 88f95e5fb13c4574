using System.Globalization;

/// <summary>
/// Draws the cards of a level. The same contract, level and hero give the same cards on every device and after every
/// start, so cards are shown at once and the server can still tell that they were the right ones. Nothing here may draw
/// once more or less.
/// </summary>
public static partial class OptimisticKarmaOfferBuilder
{
    public const string ClientAlgorithmVersionV2 = "karma.optimistic.v2",
        ClientAlgorithmVersionV3 = "karma.optimistic.v3";
    public const string ClientAlgorithmVersionV4 = KarmaRngContract.CurrentAlgorithm,
        ClientAlgorithmVersionV5 = "karma.optimistic.v5";

    const string FixedNegativeEffectIdPrefix = "KarmaNegativeMaxHpReductionEffect_G";
    const int MostCards = 6;

    /// <summary>Cards that are offered only to runs that began with the newest catalog.</summary>
    static readonly IReadOnlyList<string> _latestOnlyPositives =
    [
        "KarmaPositiveDoubleKeyGainEffect_G1",
        "KarmaPositiveConvertPickaxesToResonanceEffect_G1",
        "KarmaPositiveDoublePickaxeGainEffect_G1",
        "KarmaPositiveConvertPickaxesToGoldEffect_G1",
        "KarmaPositiveAttackOnBlessingDestroyedEffect_G1",
        "KarmaPositiveDirectionalSkillDamageEffect_G1",
        "KarmaPositiveFixedAttackSpeedConvertToAttackEffect_G1",
        "KarmaPositiveBlessRearrangeSanctuaryEffect_G2",
        "KarmaPositiveAttackWithoutBingoEffect_G2",
        "KarmaPositiveAllBlessingsToOblivionSacrificeEffect_G2",
        "KarmaPositiveOblivionBingoActionSpeedEffect_G2",
        "KarmaPositiveMovementEffectRetriggerEffect_G3",
        "KarmaPositiveBingoTagEfficiencyPowerEffect_G3",
        "KarmaPositiveBingoTagEfficiencyTimeEffect_G3",
        "KarmaPositiveBingoTagEfficiencyChanceEffect_G3",
        "KarmaPositiveBingoTagEfficiencyScaleEffect_G3",
        "KarmaPositiveRotatingDirectionalAttackEnforceEffect_G1",
    ];

    static readonly IReadOnlyList<string> _withBlessing =
    [
        "KarmaPositiveRandomBlessingEffect",
        "KarmaPositiveRandomBlessingEffect_G2",
    ];

    public static string GetClientAlgorithmVersion(GameModeType mode) =>
        mode == GameModeType.Classic ? ClientAlgorithmVersionV5 : ClientAlgorithmVersionV4;

    public static bool UsesModeProfile(string? algorithmVersion) =>
        algorithmVersion is ClientAlgorithmVersionV4 or ClientAlgorithmVersionV5;

    public static bool IsSupportedAlgorithmVersion(string? algorithmVersion) =>
        algorithmVersion is ClientAlgorithmVersionV2 or ClientAlgorithmVersionV3 || UsesModeProfile(algorithmVersion);

    public static bool IsLatestCatalogVersion(string? catalogVersion) =>
        catalogVersion == KarmaRngContract.CurrentCatalog;

    /// <summary>The curse of a card that no other one fits.</summary>
    public static string GetFixedNegativeEffectId(int grade) =>
        FixedNegativeEffectIdPrefix + (char)('0' + Math.Clamp(grade, 1, 3));

    public static BuildResult Build(BuildInputs? inputs)
    {
        if (inputs is not { AllPositives: { } gains })
            return new() { SeedSource = "unbuildable", BailReason = "null inputs" };
        return new Drawing(inputs, gains).Build();
    }

    /// <summary>Eight digits for the cards in their order.</summary>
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

    /// <summary>Numbers from 0 to below 1 that the server can draw too: the generator is known as Mulberry32.</summary>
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
