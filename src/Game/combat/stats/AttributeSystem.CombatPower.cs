/// <summary>
/// A single number for how strong a hero is. It only counts what belongs to the player's account, not what a run adds.
/// </summary>
public sealed partial class AttributeSystem
{
    public float GetCombatPower() => Count(modifier => modifier.IncludeInCombatPower).Total;

    /// <summary>Combat power from lasting sources only: equipment, stones, upgrades and completed stories.</summary>
    public float GetStableCombatPower() => StablePower.Total;

    /// <summary>What that is made of.</summary>
    public CombatPower StablePower => Count(IsStable);

    static bool IsStable(StatModifier modifier) =>
        modifier.Source == HeroDictionarySource
        || EquipmentManager.IsStableCombatPowerSource(modifier.Source)
        || AstraManager.IsStableCombatPowerSource(modifier.Source)
        || StoneManager.IsStableCombatPowerSource(modifier.Source);

    CombatPower Count(Predicate<StatModifier> counts)
    {
        float byTarget = (Sum(StatType.BossDamage, counts) + Sum(StatType.NormalMonsterDamage, counts)) * 0.5f;
        float byAttack = (Sum(StatType.NormalAttackDamage, counts) + Sum(StatType.SkillDamage, counts)) * 0.5f;
        return new CombatPower
        {
            Attack = Own(StatType.Attack),
            Hp = Own(StatType.Hp),
            Shield = _owner?.StartShield ?? 0,
            CriticalDamage = Own(StatType.CriticalDamage),
            CriticalChance = Own(StatType.CriticalRate) / 100,
            AttackSpeed = Own(StatType.AttackSpeed) - 1,
            MoveSpeed = Own(StatType.MoveSpeed) - 1,
            // Of everything that shortens a charge, only lasting sources count, for both kinds of combat power.
            ChargeSpeed = -Sum(StatType.ChargeTime, modifier =>
                modifier.Type == ModifierType.Percent && IsStable(modifier)
            ),
            Damage =
                byTarget
                + byAttack
                + Sum(StatType.AllDamage, counts)
                + Math.Max(0, EquipmentManager.Instance.GetEquippedCombatPowerAllDamageEquivalentSum()),
            MoreShield = Math.Max(0, EquipmentManager.Instance.GetEquippedMaxHpShieldPercentSum()),
        };

        float Own(StatType stat) =>
            (GetBaseStat(stat) + Sum(stat, modifier => modifier.Type == ModifierType.Const && counts(modifier)))
            * (1 + Sum(stat, modifier => modifier.Type == ModifierType.Percent && counts(modifier)));
    }

    float Sum(StatType stat, Predicate<StatModifier> counts)
    {
        float sum = 0;
        foreach (StatModifier modifier in _meta[stat])
            if (counts(modifier))
                sum += modifier.Value;
        return sum;
    }
}
