/*
 * Replaces a condition that would tick over time with a single delayed hit worth all its ticks.
 * TryBurst decides by chance and returns false when the condition should be added normally. On
 * success it blocks and announces the status, passes a shock on to nearby enemies, and leaves the
 * hit to Co_Burst. Shocks passed on carry ShockOneShotSpreadSource, which makes them burst without
 * a roll and keeps them from spreading again.
 */
using System.Collections;
using Engine;

/// <summary>All damage of a condition at once, for casters who can do that.</summary>
public partial class ConditionHandler
{
    /// <summary>The owner of shocks that sprang over from somebody else.</summary>
    public static readonly object ShockOneShotSpreadSource = new();

    const float DotInOneShotDamageDelay = 0.15f,
        DefaultShockRange = 3;

    bool TryBurst(ConditionData data, Character? caster, object? source, int grade)
    {
        if (caster?.AttributeSystem is not { } stats)
            return false;
        bool hasSpread = source == ShockOneShotSpreadSource,
            isShock = data.statusTypeToApply == StatusType.Shock;
        // At a chance of 0.25 a draw of 0.2 bursts and one of 0.25 doesn't. At zero chance nothing
        // is drawn.
        if (
            hasSpread
                ? !isShock
                : !(
                    stats.DebuffDotInOneShotChance > 0
                    && Game.Of<IChance>().NextDouble() < stats.DebuffDotInOneShotChance
                )
        )
            return false;
        int damage = BurstDamage(data, grade, stats, Owner.HealthSystem);
        if (damage < 1)
            return false;

        Looks.ShowBriefly(data);
        BlockAgain(data.statusTypeToApply);
        TellApplied(data, grade, caster, source);
        if (isShock && !hasSpread)
            Spread(data, grade, caster);
        Run(Co_Burst(data, caster, source, grade, damage));
        return true;
    }

    IEnumerator Co_Burst(ConditionData data, Ref<Character> caster, object? source, int grade, int damage)
    {
        // Caster and target are checked again after the wait. The removal is told even if no
        // damage was dealt, so it still follows the announcement in TryBurst.
        yield return Wait.Seconds(DotInOneShotDamageDelay);
        if (caster.Now is { } striker && Owner is { IsDie: false } target)
            ConditionDotDamageInfo.Apply(target, striker, damage, data, grade);
        TellRemoved(data, grade, caster.Now, source);
    }

    /// <summary>First the number of ticks is rounded, then the damage of each.</summary>
    static int BurstDamage(ConditionData data, int grade, AttributeSystem caster, HealthSystem target)
    {
        if (data.duration <= 0)
            return 0;
        float seconds = data.duration * (caster.DebuffDurationMultiplier > 0 ? caster.DebuffDurationMultiplier : 1);
        float? value = data.ValueAt(grade);
        // Without a tick frequency the damage stays 0, and the return below comes before the
        // division by it.
        bool ticks = data.tickFrequency > 0;
        (float interval, int each) = data switch
        {
            { behaviorType: EffectBehaviorType.DamageOverTime } => (
                data.tickFrequency,
                ticks && value is { } rate ? OfAttack(caster, rate) : 0
            ),
            { statusTypeToApply: StatusType.Shock } => (
                data.tickFrequency,
                ticks && data.tickAttackData is { } attack ? OfAttack(caster, attack.damageRate) : 0
            ),
            { statusTypeToApply: StatusType.Bleed } => (1, value is { } rate ? OfAttack(caster, rate) : 0),
            { statusTypeToApply: StatusType.Poison } => (
                data.tickFrequency,
                ticks && value is { } part && target.IsInitialized
                    ? caster.ScaleDebuffDotDamage(ActiveCondition.PoisonDamage(target, part))
                    : 0
            ),
            _ => (0, 0),
        };
        // A duration of 5 at an interval of 2 gives 2.5, which rounds to the even 2; with 10 each
        // that makes 20. At least one tick counts, and the product is a long, capped to fit an
        // int.
        return each < 1 ? 0 : (int)Math.Min(int.MaxValue, Math.Max(1, (long)MathF.Round(seconds / interval)) * each);
    }

    void Spread(ConditionData data, int grade, Character caster)
    {
        if (Owner.ThisGrid is not { } middle)
            return;
        // Half the range, rounded: the default 3 gives 1.5 and so 2, a square of 5 by 5 cells
        // around the carrier.
        int range = (int)MathF.Round((data.tickAttackData?.colliderData.colliderRange ?? DefaultShockRange) / 2);
        for (int y = -range; y <= range; y++)
        for (int x = -range; x <= range; x++)
            if (
                (x, y) != (0, 0)
                && GridRepository.Instance.GetGridAt(middle.x + x, middle.y + y)?.GridEntity
                    is Enemy { IsDie: false } enemy
            )
                enemy.ConditionHandler.AddEffect(StatusType.Shock, grade, caster, ShockOneShotSpreadSource);
    }
}
