/// <summary>
/// Gains and prices that never come together on one card, because one would undo the other or make it useless. Names
/// that begin with "Karma_" come from earlier versions, and saves may still hold them.
/// </summary>
public static class KarmaCardPairingRules
{
    static readonly IReadOnlyList<(string[] Positives, string[] Negatives)> _forbidden =
    [
        (
            [
                "KarmaPositiveChargeStageBoostEffect",
                "KarmaPositiveChargeFixedSkillDamageEffect",
                "KarmaPositiveChargeFixedProportionalDamageEffect",
                "KarmaPositiveChargeTimeDownSkillDamageDownEffect",
                "KarmaPositivePerfectChargeEffect",
                "KarmaPositiveChargeGaugePassiveGainEffect",
                "Karma_MoveAttack_ChargeGauge",
                "Karma_MaxChargeStage_Up",
                "Karma_ChargeTimeFixedDamageUp",
                "Karma_ChargeTimeFixedDamageProportional",
                "Karma_ChargeTimeDownDamageDown",
            ],
            ["KarmaNegativeBlockActiveSkillEffect", "Karma_ActiveSkillDisabled"]
        ),
        (
            [
                "KarmaPositiveHealOnBlessingAcquiredEffect",
                "KarmaPositiveHealOnCurseCleansedEffect",
                "Karma_GainBlessingHeal",
                "Karma_PurifyCursedBingoHeal",
            ],
            ["KarmaNegativeBlockHealingEffect", "Karma_NoHPRecovery"]
        ),
        (
            ["KarmaPositiveRandomBlessingEffect", "Karma_GainRandomBlessing"],
            ["KarmaNegativeRemoveRandomBlessingEffect", "Karma_RemoveRandomBlessing"]
        ),
        (
            ["KarmaPositiveCleanseCurseEffect", "Karma_PurifyCursedBingo"],
            ["KarmaNegativeAddCurseEffect", "Karma_AddCursedBingo"]
        ),
        (
            [
                "KarmaPositiveGrantGoldEffect",
                "KarmaPositiveGrantGoldMultiplierEffect",
                "KarmaPositiveZerizShopDiscountEffect",
                "Karma_GetGold",
                "Karma_HeldGold_Up",
                "Karma_ZerizShopDiscount",
            ],
            [
                "KarmaNegativeLoseGoldEffect",
                "KarmaNegativeLoseGoldPercentEffect",
                "Karma_GoldDecrease",
                "Karma_HeldGold_Down",
            ]
        ),
        (
            ["KarmaPositiveGrantKeyEffect", "Karma_GetKey", "Karma_KeyIncrease"],
            ["KarmaNegativeLoseKeyEffect", "Karma_KeyDecrease"]
        ),
        (
            ["KarmaPositiveGrantPickaxeEffect", "Karma_GetPickaxe", "Karma_PickaxeIncrease"],
            ["KarmaNegativeLosePickaxeEffect", "Karma_PickaxeDecrease"]
        ),
        (
            ["KarmaPositivePickaxeFreeChanceEffect", "Karma_PickaxeNoConsume"],
            ["KarmaNegativePickaxeDoubleCostEffect", "Karma_DoublePickaxeCost"]
        ),
        (
            ["KarmaPositiveProjectileSpeedEffect", "Karma_PlayerProjectileSpeed_Up"],
            ["KarmaNegativeProjectileSpeedEffect", "Karma_PlayerProjectileSpeed_Down"]
        ),
    ];

    public static bool IsPairAllowed(KarmaPositiveEffect? positive, KarmaNegativeEffect? negative) =>
        positive is not null && negative is not null && IsPairAllowed(positive.EffectId, negative.EffectId);

    public static bool IsPairAllowed(string? positiveEffectId, string? negativeEffectId)
    {
        foreach ((string[] positives, string[] negatives) in _forbidden)
            if (BelongsTo(positives, positiveEffectId) && BelongsTo(negatives, negativeEffectId))
                return false;
        return true;
    }

    /// <summary>An id is the name of its family, followed by a grade.</summary>
    static bool BelongsTo(string[] families, string? id) =>
        !string.IsNullOrWhiteSpace(id)
        && Array.Exists(families, family =>
            id.StartsWith(family, StringComparison.OrdinalIgnoreCase)
            && (id.Length == family.Length || id[family.Length] is '_' or ' ')
        );
}
