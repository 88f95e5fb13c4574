/// <summary>
/// Members that the game itself doesn't use, but others who build on it may. Each leads to <see cref="Tuning"/>.
/// </summary>
public sealed partial class AttributeSystem
{
    /// <summary>
    /// Reads Tuning anew on each access and stores nothing here, so callers get what Tuning gives
    /// at that moment. As the game doesn't use these names, renaming or removing one would still
    /// build here and only break code that builds on it.
    /// </summary>
    public float StackDoubleGainChance => Tuning.StackDoubleGainChance;
    public float StackRetentionChance => Tuning.StackRetentionChance;
    public float StackStartFromOneChance => Tuning.StackStartFromOneChance;
    public float ProjectileDuplicateChance => Tuning.ProjectileDuplicateChance;
    /// <summary>
    /// Forwarded as a bare switch. While it is false, the numbers around it still come through
    /// unchanged.
    /// </summary>
    public bool ProjectilePierceEnabled => Tuning.ProjectilePierceEnabled;
    public bool ProjectileAimNearestEnemy => Tuning.ProjectileAimNearestEnemy;
    public float ProjectileHomingStartDelay => Tuning.ProjectileHomingStartDelay;
    public float ProjectileHomingDuration => Tuning.ProjectileHomingDuration;
    public float ProjectileHomingTurnSpeedDegrees => Tuning.ProjectileHomingTurnSpeedDegrees;
    /// <summary>
    /// The impact values are entries of their own: they don't fall back here on the three homing
    /// values above.
    /// </summary>
    public float ProjectileImpactHomingDelay => Tuning.ProjectileImpactHomingDelay;
    public float ProjectileImpactHomingDuration => Tuning.ProjectileImpactHomingDuration;
    public float ProjectileImpactHomingTurnSpeedDegrees => Tuning.ProjectileImpactHomingTurnSpeedDegrees;
    public float ProjectileHomingSearchRadius => Tuning.ProjectileHomingSearchRadius;
    public float ProjectileHomingRetargetInterval => Tuning.ProjectileHomingRetargetInterval;
    public float ProjectileDistanceDamageBonusPerCell => Tuning.ProjectileDistanceDamageBonusPerCell;
    public float ProjectileScaleBonus => Tuning.ProjectileScaleBonus;
    public float ProjectileScaleDamageBonus => Tuning.ProjectileScaleDamageBonus;
    /// <summary>
    /// Multipliers and bonuses are handed on as Tuning has them, without clamping or conversion, so
    /// a caller has to combine them himself.
    /// </summary>
    public float DebuffDurationMultiplier => Tuning.DebuffDurationMultiplier;
    public float DebuffDamageMultiplier => Tuning.DebuffDamageMultiplier;
    public float FrostbiteTargetDamageBonus => Tuning.FrostbiteTargetDamageBonus;
    public float DebuffDotDamageMultiplier => Tuning.DebuffDotDamageMultiplier;
    public float DebuffDotInOneShotChance => Tuning.DebuffDotInOneShotChance;
    public bool DebuffPossibleCritical => Tuning.DebuffPossibleCritical;
    public float AreaAttackDamageMultiplier => Tuning.AreaAttackDamageMultiplier;
    public float AreaAttackCenterDamageMultiplier => Tuning.AreaAttackCenterDamageMultiplier;
    /// <summary>
    /// Must stay a whole number in Tuning: a float there would stop this from compiling, while an
    /// int behind one of the float members would be converted silently.
    /// </summary>
    public int AreaAttackExtraRepeatCount => Tuning.AreaAttackExtraRepeatCount;
    public int ChargeStageExtraCount => Tuning.ChargeStageExtraCount;
    public float ChargeStageDamageBonusPerStage => Tuning.ChargeStageDamageBonusPerStage;
    public float ChargeFixedUnitTimeSeconds => Tuning.ChargeFixedUnitTimeSeconds;
    public float ChargeFixedSkillDamageMultiplier => Tuning.ChargeFixedSkillDamageMultiplier;
    /// <summary>
    /// Doesn't affect ChargeFixedSkillDamageMultiplier above, which is returned whichever way this
    /// is set.
    /// </summary>
    public bool ChargeSkillDamageFromTimeRatio => Tuning.ChargeSkillDamageFromTimeRatio;
    public float ChargeGaugePassiveGainSeconds => Tuning.ChargeGaugePassiveGainSeconds;
    public float PerfectChargeWindowSeconds => Tuning.PerfectChargeWindowSeconds;
    public float PerfectChargeDamageBonus => Tuning.PerfectChargeDamageBonus;
    public float SummonDuplicateChance => Tuning.SummonDuplicateChance;
    public float SummonDuplicatePerformance => Tuning.SummonDuplicatePerformance;
    public float SummonPerformanceBonus => Tuning.SummonPerformanceBonus;
    /// <summary>
    /// Not applied to the summon values above: a caller who needs both has to ask for both.
    /// </summary>
    public bool SummonOutcomeRollEnabled => Tuning.SummonOutcomeRollEnabled;
    /// <summary>
    /// Comes without a flag that tells whether it is in force, so it can't be read as the hero's
    /// current maximum. The same goes for the two fixed ratios below.
    /// </summary>
    public float FixedMaxHpValue => Tuning.FixedMaxHpValue;
    public float FixedMoveSpeedRatio => Tuning.FixedMoveSpeedRatio;
    /// <summary>
    /// Gives just the rate. Neither the excess speed nor the attack gained from it is worked out
    /// here, and attack speed has its own rate below.
    /// </summary>
    public float MoveSpeedOvercapToAttackConversionRate => Tuning.MoveSpeedOvercapToAttackConversionRate;
    public float FixedAttackSpeedRatio => Tuning.FixedAttackSpeedRatio;
    public float AttackSpeedOvercapToAttackConversionRate => Tuning.AttackSpeedOvercapToAttackConversionRate;
}
