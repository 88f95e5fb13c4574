using Engine;

/// <summary>All damage of a condition at once, for casters who can do that.</summary>
static class ConditionBurst
{
    const float DefaultShockRange = 3;

    /// <summary>0 when this condition doesn't burst.</summary>
    public static int RollDamage(ConditionData data, Character caster, object? source, int grade, Character target)
    {
        AttributeSystem stats = caster.AttributeSystem;
        bool bursts = HasSprungOver(source)
            ? data.statusTypeToApply == StatusType.Shock
            : stats.DebuffDotInOneShotChance > 0 && Game.Of<IChance>().NextDouble() < stats.DebuffDotInOneShotChance;
        return bursts ? DamageOf(data, grade, stats, target.HealthSystem) : 0;
    }

    /// <summary>A shock springs over to all enemies around, but only once.</summary>
    public static void Spread(ConditionData data, Character caster, object? source, int grade, Character target)
    {
        if (data.statusTypeToApply != StatusType.Shock || HasSprungOver(source) || target.ThisGrid is not { } middle)
            return;
        int range = (int)MathF.Round((data.tickAttackData?.colliderData.colliderRange ?? DefaultShockRange) / 2);
        for (int y = -range; y <= range; y++)
        for (int x = -range; x <= range; x++)
            if (
                (x, y) != (0, 0)
                && GridRepository.Instance.GetGridAt(middle.x + x, middle.y + y)?.GridEntity
                    is Enemy { IsDie: false } enemy
            )
                enemy.ConditionHandler.AddEffect(
                    StatusType.Shock,
                    grade,
                    caster,
                    ConditionHandler.ShockOneShotSpreadSource
                );
    }

    static bool HasSprungOver(object? source) => source == ConditionHandler.ShockOneShotSpreadSource;

    /// <summary>First the number of ticks is rounded, then the damage of each.</summary>
    static int DamageOf(ConditionData data, int grade, AttributeSystem caster, HealthSystem target)
    {
        if (data.duration <= 0)
            return 0;
        float seconds = data.duration * (caster.DebuffDurationMultiplier > 0 ? caster.DebuffDurationMultiplier : 1);
        float? value = data.ValueAt(grade);
        bool ticks = data.tickFrequency > 0;
        (float interval, int each) = data switch
        {
            { behaviorType: EffectBehaviorType.DamageOverTime } => (
                data.tickFrequency,
                ticks && value is { } rate ? ConditionDotDamageInfo.OfAttack(caster, rate) : 0
            ),
            { statusTypeToApply: StatusType.Shock } => (
                data.tickFrequency,
                ticks && data.tickAttackData is { } attack
                    ? ConditionDotDamageInfo.OfAttack(caster, attack.damageRate)
                    : 0
            ),
            { statusTypeToApply: StatusType.Bleed } => (
                1,
                value is { } rate ? ConditionDotDamageInfo.OfAttack(caster, rate) : 0
            ),
            { statusTypeToApply: StatusType.Poison } => (
                data.tickFrequency,
                ticks && value is { } part && target.IsInitialized
                    ? caster.ScaleDebuffDotDamage(ActiveCondition.PoisonDamage(target, part))
                    : 0
            ),
            _ => (0, 0),
        };
        return each < 1 ? 0 : (int)Math.Min(int.MaxValue, Math.Max(1, (long)MathF.Round(seconds / interval)) * each);
    }
}
