/// <summary>
/// Gains and prices that never come together on one card, because one would undo the other or make it useless. Names
/// that begin with "Karma_" come from earlier versions, and saves may still hold them.
/// </summary>
public static class KarmaCardPairingRules
{
    /// <summary>
    /// A pair is forbidden only when one entry holds both its gain and its price; a gain with a
    /// price from another entry stays allowed. Within an entry, each gain excludes each price. The
    /// names carry no grade, so one name covers all grades of its family. Those written with nameof
    /// follow when a class is renamed, just as KarmaCardEffect.Check expects record names to begin
    /// with the class. The "Karma_" names are plain text that nothing checks, and a changed letter
    /// would let the pair through.
    /// </summary>
    static readonly IReadOnlyList<(string[] Positives, string[] Negatives)> _forbidden =
    [
        (
            [
                nameof(KarmaPositiveChargeStageBoostEffect),
                nameof(KarmaPositiveChargeFixedSkillDamageEffect),
                nameof(KarmaPositiveChargeFixedProportionalDamageEffect),
                nameof(KarmaPositiveChargeTimeDownSkillDamageDownEffect),
                nameof(KarmaPositivePerfectChargeEffect),
                nameof(KarmaPositiveChargeGaugePassiveGainEffect),
                "Karma_MoveAttack_ChargeGauge",
                "Karma_MaxChargeStage_Up",
                "Karma_ChargeTimeFixedDamageUp",
                "Karma_ChargeTimeFixedDamageProportional",
                "Karma_ChargeTimeDownDamageDown",
            ],
            [nameof(KarmaNegativeBlockActiveSkillEffect), "Karma_ActiveSkillDisabled"]
        ),
        (
            [
                nameof(KarmaPositiveHealOnBlessingAcquiredEffect),
                nameof(KarmaPositiveHealOnCurseCleansedEffect),
                "Karma_GainBlessingHeal",
                "Karma_PurifyCursedBingoHeal",
            ],
            [nameof(KarmaNegativeBlockHealingEffect), "Karma_NoHPRecovery"]
        ),
        (
            [nameof(KarmaPositiveRandomBlessingEffect), "Karma_GainRandomBlessing"],
            [nameof(KarmaNegativeRemoveRandomBlessingEffect), "Karma_RemoveRandomBlessing"]
        ),
        (
            [nameof(KarmaPositiveCleanseCurseEffect), "Karma_PurifyCursedBingo"],
            [nameof(KarmaNegativeAddCurseEffect), "Karma_AddCursedBingo"]
        ),
        (
            [
                nameof(KarmaPositiveGrantGoldEffect),
                nameof(KarmaPositiveGrantGoldMultiplierEffect),
                nameof(KarmaPositiveZerizShopDiscountEffect),
                "Karma_GetGold",
                "Karma_HeldGold_Up",
                "Karma_ZerizShopDiscount",
            ],
            [
                nameof(KarmaNegativeLoseGoldEffect),
                nameof(KarmaNegativeLoseGoldPercentEffect),
                "Karma_GoldDecrease",
                "Karma_HeldGold_Down",
            ]
        ),
        (
            [
                nameof(KarmaPositiveGrantKeyEffect),
                nameof(KarmaPositiveDoubleKeyGainEffect),
                "Karma_GetKey",
                "Karma_KeyIncrease",
            ],
            [nameof(KarmaNegativeLoseKeyEffect), "Karma_KeyDecrease"]
        ),
        (
            // With "x2" and "-2" on one card, nobody could tell which comes first.
            [
                nameof(KarmaPositiveGrantPickaxeEffect),
                nameof(KarmaPositiveDoublePickaxeGainEffect),
                "Karma_GetPickaxe",
                "Karma_PickaxeIncrease",
            ],
            [nameof(KarmaNegativeLosePickaxeEffect), "Karma_PickaxeDecrease"]
        ),
        (
            [nameof(KarmaPositivePickaxeFreeChanceEffect), "Karma_PickaxeNoConsume"],
            [nameof(KarmaNegativePickaxeDoubleCostEffect), "Karma_DoublePickaxeCost"]
        ),
        (
            [nameof(KarmaPositiveProjectileSpeedEffect), "Karma_PlayerProjectileSpeed_Up"],
            [nameof(KarmaNegativeProjectileSpeedEffect), "Karma_PlayerProjectileSpeed_Down"]
        ),
        // The same number up and down. Its price outweighs the gain, and nobody would take such a card knowingly.
        ([nameof(KarmaPositiveAttackBoostEffect)], [nameof(KarmaNegativeAttackReductionEffect)]),
        ([nameof(KarmaPositiveAttackSpeedBoostEffect)], [nameof(KarmaNegativeAttackSpeedReductionEffect)]),
        ([nameof(KarmaPositiveCritChanceBoostEffect)], [nameof(KarmaNegativeCritChanceReductionEffect)]),
        ([nameof(KarmaPositiveDefenceRateBoostEffect)], [nameof(KarmaNegativeDefenceRateReductionEffect)]),
        ([nameof(KarmaPositiveMaxHpBoostEffect)], [nameof(KarmaNegativeMaxHpReductionEffect)]),
        ([nameof(KarmaPositiveEnemyAttackReductionEffect)], [nameof(KarmaNegativeEnemyAttackBoostEffect)]),
        ([nameof(KarmaPositiveEnemyAttackSpeedReductionEffect)], [nameof(KarmaNegativeEnemyAttackSpeedEffect)]),
        ([nameof(KarmaPositiveEnemyMaxHpReductionEffect)], [nameof(KarmaNegativeEnemyHealthEffect)]),
    ];

    /// <summary>
    /// Goes by the ids, not by the classes: a card with an effectId of its own is judged by that,
    /// and is caught only if it begins with a listed family. When one half is missing there is no
    /// pair, and the answer is false.
    /// </summary>
    public static bool IsPairAllowed(KarmaPositiveEffect? positive, KarmaNegativeEffect? negative) =>
        positive is not null && negative is not null && IsPairAllowed(positive.EffectId, negative.EffectId);

    /// <summary>
    /// A null or blank id belongs to no family, so the answer is then true, unlike in the overload
    /// for records. "KarmaPositiveGrantKeyEffect_G2" with "KarmaNegativeLoseKeyEffect_G1" gives
    /// false, as both families stand in one entry and the grades don't count. With
    /// "KarmaNegativeLoseGoldEffect_G1" instead, no entry holds both, and the pair is allowed.
    /// </summary>
    public static bool IsPairAllowed(string? positiveEffectId, string? negativeEffectId)
    {
        // Both halves must match within the same entry, so the two lists can't be merged across
        // entries. BelongsTo wants the id to end after the family or go on with "_" or a space.
        // That keeps a family from matching a longer word that merely begins like it, while
        // whatever follows the separator isn't looked at.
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
