using Engine;

/// <summary>
/// The damage that conditions deal over time. It belongs to no attack, but listeners hear who caused it.
/// </summary>
public static class ConditionDotDamageInfo
{
    /// <summary>The hit for one tick. It can only be critical if the caster has the bonus for that.</summary>
    public static DamageInfo Create(Character? caster, int damage)
    {
        var info = new DamageInfo { DamageAmount = damage, Attacker = caster?.Object };
        if (damage < 1 || caster?.AttributeSystem is not { Tuning.DebuffPossibleCritical: true } stats)
            return info;
        info.IsCritical = stats.GetCalculateStat(StatType.CriticalRate) > Game.Of<IChance>().NextDouble() * 100;
        if (info.IsCritical)
            info.DamageAmount = (int)MathF.Round(stats.GetCalculateStat(StatType.CriticalDamage) * damage);
        return info;
    }

    /// <summary>The damage of one tick by that caster, before it can be critical.</summary>
    /// <param name="rate">The part of the caster's attack.</param>
    internal static int OfAttack(AttributeSystem caster, float rate) =>
        caster.ScaleDebuffDotDamage((int)MathF.Round(rate * caster.GetCalculateStat(StatType.Attack)));

    public static void Apply(Character? target, Character? caster, int damage, ConditionData data, int grade)
    {
        if (damage < 1 || target is null)
            return;
        // Otherwise he could fall behind a cover, on his way to the next floor.
        if (target is Player && GameManager.Instance.InGamePlayPauseCheck())
            return;
        DamageInfo info = Create(caster, damage);
        info.SparesLife = target is Player && CombatTargets.AreBeaten;
        target.HealthSystem.TakeDamage(info);
        BroadcastAttackHit(caster, target, info);
        NotifyApplied(target, caster, info, data, grade);
    }

    public static void BroadcastAttackHit(Character? caster, Character? target, DamageInfo info)
    {
        if (info.IsCritical && target?.HealthSystem is { } health)
            caster?.AttackSystem.NotifyCriticalHit(health, info);
    }

    public static void NotifyApplied(
        Character? target,
        Character? caster,
        DamageInfo info,
        ConditionData? data,
        int grade
    )
    {
        if (target is not null && caster is not null && data is not null)
            EventManager.Instance.BroadcastStatusEffectDotDamage(target, caster, info, data, grade);
    }
}
