/// <summary>The damage of conditions: no attack of its own, but its caster can be told of it.</summary>
public static class ConditionDotDamageInfo
{
    /// <summary>Critical only for casters whose conditions can be.</summary>
    public static DamageInfo Create(Character? caster, int damage)
    {
        bool isCritical = damage >= 1 && caster?.AttributeSystem is { DebuffPossibleCritical: true } stats
            && stats.GetCalculateStat(StatType.CriticalRate) > Engine.Game.Of<Engine.IChance>().NextDouble() * 100;
        if (isCritical) damage = (int)MathF.Round(caster!.AttributeSystem!.GetCalculateStat(StatType.CriticalDamage) * damage); // Critical only with stats.
        return new DamageInfo { DamageAmount = damage, Attacker = caster?.Object, IsCritical = isCritical };
    }

    public static void Apply(Character? target, Character? caster, int damage, ConditionData data, int grade)
    {
        if (damage < 1 || target?.HealthSystem is not { } health) return;
        DamageInfo info = Create(caster, damage);
        health.TakeDamage(info);
        BroadcastAttackHit(caster, target, info);
        NotifyApplied(target, caster, info, data, grade);
    }

    public static void BroadcastAttackHit(Character? caster, Character? target, DamageInfo info)
    {
        if (info.IsCritical && target?.HealthSystem is { } health) caster?.AttackSystem?.NotifyCriticalHit(health, info);
    }

    public static void NotifyApplied(Character? target, Character? caster, DamageInfo info, ConditionData? data, int grade)
    {
        if (target is not null && caster is not null && data is not null) EventManager.Instance?.BroadcastStatusEffectDotDamage(target, caster, info, data, grade);
    }
}
