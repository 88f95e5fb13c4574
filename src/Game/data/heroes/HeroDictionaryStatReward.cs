using Engine;

/// <summary>A stat that is raised for good.</summary>
public sealed class HeroDictionaryStatReward
{
    public StatType statType;
    public ModifierType modifierType;
    public float amount;
    public TextRecord? localizedRewardText;

    /// <summary>The amount as the player reads it: fractions become percent.</summary>
    public float DisplayAmount => modifierType == ModifierType.Percent || IsFraction(statType) ? amount * 100 : amount;

    static bool IsFraction(StatType stat) =>
        stat
            is StatType.DefenceRate
                or StatType.MoveSpeed
                or StatType.CriticalDamage
                or StatType.AttackSpeed
                or StatType.DamageReductionRate
                or StatType.AllDamage
                or StatType.BossDamage
                or StatType.NormalMonsterDamage
                or StatType.SkillDamage
                or StatType.NormalAttackDamage;
}
