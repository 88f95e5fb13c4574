/// <summary>One number for how strong a hero is, by its account alone: what a run adds doesn't count.</summary>
public sealed partial class AttributeSystem
{
    public float GetCombatPower() => CombatPower(modifier => modifier.IncludeInCombatPower);

    /// <summary>Only what lasts: equipment, stones, upgrades and completed stories.</summary>
    public float GetStableCombatPower() => CombatPower(IsStable);

    static bool IsStable(StatModifier modifier) => modifier.Source is { } source
        && (source == HeroDictionarySource
            || EquipmentManager.IsStableCombatPowerSource(source)
            || AstraManager.IsStableCombatPowerSource(source)
            || StoneManager.IsStableCombatPowerSource(source));

    float CombatPower(Predicate<StatModifier> counts)
    {
        float attackSpeed = Own(StatType.AttackSpeed) - 1, moveSpeed = Own(StatType.MoveSpeed) - 1;
        float chargeSpeed = -Sum(StatType.ChargeTime, modifier => modifier.Type == ModifierType.Percent && IsStable(modifier));
        float criticalDamage = Own(StatType.CriticalDamage), criticalChance = Own(StatType.CriticalRate) / 100;
        float byTarget = (Sum(StatType.BossDamage, counts) + Sum(StatType.NormalMonsterDamage, counts)) * 0.5f;
        float byAttack = (Sum(StatType.NormalAttackDamage, counts) + Sum(StatType.SkillDamage, counts)) * 0.5f;
        float all = Sum(StatType.AllDamage, counts) + Math.Max(0, EquipmentManager.Instance?.GetEquippedCombatPowerAllDamageEquivalentSum() ?? 0);
        float hp = Own(StatType.Hp), shield = _owner?.StartShield ?? 0;
        float moreShield = Math.Max(0, EquipmentManager.Instance?.GetEquippedMaxHpShieldPercentSum() ?? 0);

        return (1 + 0.7f * attackSpeed + 0.3f * moveSpeed) * Own(StatType.Attack) * (1 + 0.5f * chargeSpeed)
            * (1 + (criticalDamage - 1) * criticalChance) * (1 + byTarget + byAttack + all)
            + (hp > 0 ? hp * (shield / hp + moreShield + 1) : 0);

        float Own(StatType stat) => (GetBaseStat(stat) + Sum(stat, modifier => modifier.Type == ModifierType.Const && counts(modifier)))
            * (1 + Sum(stat, modifier => modifier.Type == ModifierType.Percent && counts(modifier)));
    }

    float Sum(StatType stat, Predicate<StatModifier> counts)
    {
        float sum = 0;
        foreach (StatModifier modifier in _meta[stat])
            if (counts(modifier)) sum += modifier.Value;
        return sum;
    }
}
