using Engine;

/// <summary>Deals all damage of a condition at once instead of over time, for casters who have that bonus.</summary>
static class ConditionBurst
{
    const float DefaultShockRange = 3;

    /// <summary>Rolls whether the condition bursts, and returns its whole damage; 0 when it doesn't.</summary>
    public static int RollDamage(ConditionData data, Character caster, object? source, int grade, Character target)
    {
        AttributeSystem stats = caster.AttributeSystem;
        bool bursts = HasSprungOver(source)
            ? data.statusTypeToApply == StatusType.Shock
            : stats.Tuning.DebuffDotInOneShotChance is > 0 and var chance && Game.Of<IChance>().NextDouble() < chance;
        return bursts ? DamageOf(data, grade, stats, target.HealthSystem) : 0;
    }

    /// <summary>A shock springs over to all enemies around, but only once.</summary>
    public static void Spread(ConditionData data, Character caster, object? source, int grade, Character target)
    {
        if (data.statusTypeToApply != StatusType.Shock || HasSprungOver(source) || target.ThisGrid is not { } middle)
            return;
        int range = (int)MathF.Round((data.tickAttackData?.colliderData.colliderRange ?? DefaultShockRange) / 2);
        foreach (Grid cell in new CellSquare(middle, range))
            if (cell != middle && cell.GridEntity is Enemy { IsDie: false } enemy)
                enemy.ConditionHandler.AddEffect(
                    StatusType.Shock,
                    grade,
                    caster,
                    ConditionHandler.ShockOneShotSpreadSource
                );
    }

    static bool HasSprungOver(object? source) => source == ConditionHandler.ShockOneShotSpreadSource;

    /// <summary>
    /// The ticks that the condition would have had, times the damage of each. Both are rounded before.
    /// </summary>
    static int DamageOf(ConditionData data, int grade, AttributeSystem caster, HealthSystem target)
    {
        if (data.duration <= 0)
            return 0;
        float seconds = data.duration * caster.Tuning.DebuffDurationMultiplier;
        bool hurtsByTicks = data.behaviorType == EffectBehaviorType.DamageOverTime;
        // Bleeding hurts with each step. A burst counts one step for each second.
        float interval = data.statusTypeToApply == StatusType.Bleed && !hurtsByTicks ? 1 : data.tickFrequency;
        if (interval <= 0)
            return 0;
        long ticks = Math.Max(1, (long)MathF.Round(seconds / interval));
        return (int)Math.Min(int.MaxValue, ticks * (hurtsByTicks ? OfAttack() : OfStatus()));

        int OfAttack() => data.ValueAt(grade) is { } rate ? ConditionDotDamageInfo.OfAttack(caster, rate) : 0;

        int OfStatus() =>
            data.statusTypeToApply switch
            {
                StatusType.Bleed => OfAttack(),
                StatusType.Shock when data.tickAttackData is { } attack => ConditionDotDamageInfo.OfAttack(
                    caster,
                    attack.damageRate
                ),
                StatusType.Poison when data.ValueAt(grade) is { } part => caster.ScaleDebuffDotDamage(
                    ActiveCondition.PoisonDamage(target, part)
                ),
                _ => 0,
            };
    }
}
