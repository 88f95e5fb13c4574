/// <summary>
/// Numbers of a hero that karma cards, blessings and other heroes change during a run. Attacks, modules, charging,
/// conditions and summons read them in <see cref="AttributeSystem.Tuning"/>, and sources change them by
/// <see cref="AttributeSystem.Tune"/>.
/// </summary>
public sealed class HeroTuning
{
    // Stacks of blessings.
    public float StackDoubleGainChance { get; set; }
    public float StackRetentionChance { get; set; }
    public float StackStartFromOneChance { get; set; }

    // Projectiles. Times in seconds, turns in degrees a second.
    public float ProjectileDuplicateChance { get; set; }
    public bool ProjectilePierceEnabled { get; set; }
    public bool ProjectileAimNearestEnemy { get; set; }
    public float ProjectileHomingStartDelay { get; set; }
    public float ProjectileHomingDuration { get; set; }
    public float ProjectileHomingTurnSpeedDegrees { get; set; }
    public float ProjectileImpactHomingDelay { get; set; }
    public float ProjectileImpactHomingDuration { get; set; }
    public float ProjectileImpactHomingTurnSpeedDegrees { get; set; }
    public float ProjectileHomingSearchRadius { get; set; }
    public float ProjectileHomingRetargetInterval { get; set; }
    public float ProjectileDistanceDamageBonusPerCell { get; set; }
    public float ProjectileScaleBonus { get; set; }
    public float ProjectileScaleDamageBonus { get; set; }

    // What this character's conditions do to others.
    public float DebuffDurationMultiplier { get; set; } = 1;
    public float DebuffDamageMultiplier { get; set; } = 1;
    public float FrostbiteTargetDamageBonus { get; set; }
    public float DebuffDotDamageMultiplier { get; set; } = 1;
    public float DebuffDotInOneShotChance { get; set; }
    public bool DebuffPossibleCritical { get; set; }

    // Attacks on an area.
    public float AreaAttackDamageMultiplier { get; set; } = 1;
    public float AreaAttackCenterDamageMultiplier { get; set; } = 1;
    public int AreaAttackExtraRepeatCount { get; set; }

    // Charging a skill.
    public int ChargeStageExtraCount { get; set; }
    public float ChargeStageDamageBonusPerStage { get; set; }
    public float ChargeFixedUnitTimeSeconds { get; set; }

    /// <summary>Only counts with a fixed time to charge. No card sets it above 0.</summary>
    public float ChargeFixedSkillDamageMultiplier { get; set; }
    public bool ChargeSkillDamageFromTimeRatio { get; set; }
    public float ChargeGaugePassiveGainSeconds { get; set; }
    public float PerfectChargeWindowSeconds { get; set; }
    public float PerfectChargeDamageBonus { get; set; }

    // Summons.
    public float SummonDuplicateChance { get; set; }
    public float SummonDuplicatePerformance { get; set; }
    public float SummonPerformanceBonus { get; set; }
    public bool SummonOutcomeRollEnabled { get; set; }

    // Limits of a hero; 0 for none. Speeds are limited to this multiple of their base value.
    public float FixedMaxHpValue { get; set; }
    public float FixedMoveSpeedRatio { get; set; }
    public float MoveSpeedOvercapToAttackConversionRate { get; set; }
    public float FixedAttackSpeedRatio { get; set; }
    public float AttackSpeedOvercapToAttackConversionRate { get; set; }
}
