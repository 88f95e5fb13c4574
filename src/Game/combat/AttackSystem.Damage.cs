/*
 * Multiplies the attacker's own damage by the critical, bonus, area and karma factors and rounds
 * the product to a whole number. CreateDamageInfo does this for an actual hit, including the roll
 * for a critical one, while UsualDamageOf gives a figure without target or chance. Both use
 * OwnDamage, DamageBonus, AreaFactor and Whole, so a change to one of these moves both results.
 * ApplyOneTimeModifiers works on a finished DamageInfo: percent damage and wall breaking are
 * handled only there, whereas the one-time critical modifiers must already be passed to
 * CreateDamageInfo.
 */
using System.Numerics;

/// <summary>The part of a hit's damage that depends on the attacker.</summary>
public partial class AttackSystem
{
    /// <summary>
    /// How near the middle a target must be, in cells. Only used where the map has no cell to compare.
    /// </summary>
    const float CentreReach = 0.5f;

    /// <summary>What a usual hit on a usual foe deals: not a critical one, nor one in a favoured direction.</summary>
    public int UsualDamageOf(AttackData data)
    {
        AttributeSystem? stats = Owner?.AttributeSystem;
        float bonus = DamageBonus(data, target: null, stats);
        // DamageBonus adds no stat for the kind of foe when the target is null, so the one for
        // usual foes is added here.
        if (stats is not null)
            bonus += stats.GetCalculateStat(StatType.NormalMonsterDamage) - 1;
        float area =
            stats is not null && data.synergyTags.HasFlag(AttackSynergyTag.Area)
                ? AreaFactor(stats, isCentreHit: false)
                : 1;
        // Karma and the debuff multiplier are left out, so an actual hit that isn't critical can
        // still deal a different amount.
        return Whole(OwnDamage(InstanceFor(data), stats) * (1 + bonus) * area);
    }

    /// <summary>
    /// The target may be null: the hit then gets no bonus for the kind of foe, and its HitPoint
    /// stays at the default.
    /// </summary>
    public DamageInfo CreateDamageInfo(
        IDamageable? target,
        AttackInstance attackInstance,
        Vector3? attackCenterPosition = null,
        IReadOnlyList<AttackModifier>? oneTimeModifiers = null
    )
    {
        AttackData data = attackInstance.Data;
        AttributeSystem? stats = Owner?.AttributeSystem;
        // The roll is made once and kept, because a second call could answer differently and the
        // flag would no longer match the damage.
        bool isCritical = IsCritical(attackInstance, oneTimeModifiers),
            isAreaHit = data.synergyTags.HasFlag(AttackSynergyTag.Area),
            isCentreHit = stats is not null && isAreaHit && IsCentreHit(data, target, attackCenterPosition);
        // Nothing is rounded until the end. Attack 100 at rate 1.5 with 10 flat and 0.2 percent
        // bonus makes 160 * 1.2 = 192; a critical factor of 2 makes 384, and a damage bonus of
        // 0.25 makes 480.
        float damage =
            OwnDamage(attackInstance, stats)
            * (isCritical ? CriticalFactor(attackInstance, oneTimeModifiers) : 1)
            * (1 + DamageBonus(data, target, stats))
            * (stats is not null && isAreaHit ? AreaFactor(stats, isCentreHit) : 1)
            * KarmaFactor(data);
        if (data.applyDebuffDotDamageMultiplier && stats is not null)
            damage *= stats.GetDebuffDotDamageMultiplier();
        return new DamageInfo
        {
            DamageAmount = Whole(damage),
            Attacker = Object,
            Target = target?.Object.Get<GridEntity>(),
            IsCritical = isCritical,
            HitPoint = target is null ? default : PlaceOf(target.Object),
            AttackCenterPosition = attackCenterPosition ?? default,
            IsAreaCenterHit = isCentreHit,
            AttackData = data,
        };
    }

    /// <summary>Before anything that depends on the target or on chance.</summary>
    float OwnDamage(AttackInstance attack, AttributeSystem? stats) =>
        (Math.Max(0, _getAttackDamage()) * RateOf(attack.Data, stats) + attack.FinalConstDamageBonus)
        * (1 + attack.FinalPercentDamageBonus);

    /// <summary>The multiple of the owner's attack stat that the hit deals.</summary>
    static float RateOf(AttackData data, AttributeSystem? stats) =>
        data.isSkillAttack
        && stats?.Tuning
            is {
                // All three conditions must hold, and missing stats fail the pattern too. The
                // charge value is added to the rate, not multiplied: 1.5 and 0.5 make 2.
                ChargeFixedUnitTimeSeconds: > 0,
                ChargeFixedSkillDamageMultiplier: > 0 and var more,
                ChargeSkillDamageFromTimeRatio: false
            }
            ? data.damageRate + more
            : data.damageRate;

    /// <summary>
    /// neverCritical beats even a guaranteed one-time critical, and that one in turn skips the
    /// roll. The rates are percentages that add up: 10, 15 and 5 give a chance of 30 in 100.
    /// </summary>
    bool IsCritical(AttackInstance attack, IReadOnlyList<AttackModifier>? oneTimeModifiers) =>
        !attack.Data.neverCritical
        && (
            Has(oneTimeModifiers, BonusType.OnetimeCritical)
            || Happens(
                Sum(oneTimeModifiers, BonusType.ConstCriticalRate)
                    + _getCriticalRate()
                    + attack.FinalConstCriticalRateBonus
            )
        );

    /// <summary>
    /// The flat parts are summed before the percentages apply: (0.5 + 1.5) * (1 + 0.25) = 2.5. The
    /// result multiplies the whole damage; it isn't an extra on top of 1.
    /// </summary>
    float CriticalFactor(AttackInstance attack, IReadOnlyList<AttackModifier>? oneTimeModifiers) =>
        (
            Sum(oneTimeModifiers, BonusType.ConstCriticalDamage)
            + _getCriticalDamage()
            + attack.FinalConstCriticalDamageBonus
        ) * (1 + Sum(oneTimeModifiers, BonusType.PercentCriticalDamage) + attack.FinalPercentCriticalDamageBonus);

    /// <summary>
    /// A centre hit gets both multipliers: 1.2 for the area and 1.5 for its centre make 1.8.
    /// </summary>
    static float AreaFactor(AttributeSystem stats, bool isCentreHit) =>
        stats.Tuning.AreaAttackDamageMultiplier * (isCentreHit ? stats.Tuning.AreaAttackCenterDamageMultiplier : 1);

    /// <summary>The damage stats add up; they don't multiply.</summary>
    static float DamageBonus(AttackData data, IDamageable? target, AttributeSystem? stats)
    {
        if (stats is null)
            return 0;
        float bonus = More(StatType.AllDamage);
        // An enemy brings in exactly one of the two stats; a target without an Enemy component
        // brings in neither.
        if (target?.Object.Get<Enemy>() is { } enemy)
            bonus += More(enemy is EnemyBoss ? StatType.BossDamage : StatType.NormalMonsterDamage);
        if (data.isNormalAttack)
            bonus += More(StatType.NormalAttackDamage);
        if (data.isSkillAttack)
            bonus += More(StatType.SkillDamage);
        return bonus;

        // A stat of 1 is neutral, so only the part above it counts: 1.2 and 1.3 together add 0.5,
        // not 0.56.
        float More(StatType stat) => stats.GetCalculateStat(stat) - 1;
    }

    static bool IsCentreHit(AttackData data, IDamageable? target, Vector3? centre)
    {
        // Comes first because such an attack needs neither a target nor a middle to count as a
        // centre hit.
        if (data.colliderData.TreatsEntireRangeAsCenter())
            return true;
        if (target is null || centre is not { } middle)
            return false;
        Vector3 place = PlaceOf(target.Object);
        GridRepository cells = GridRepository.Instance;
        // Where both places have a cell, sharing it is enough, however far apart they are within
        // it. The distance below ignores height.
        if (cells.GetGridAt(place) is { } stands && cells.GetGridAt(middle) is { } hit)
            return stands == hit;
        return Vector2.DistanceSquared(new(place.X, place.Y), new(middle.X, middle.Y)) <= CentreReach * CentreReach;
    }

    /// <summary>Karma makes heroes stronger while they face a certain way. Enemies don't profit from it.</summary>
    float KarmaFactor(AttackData data) =>
        Owner is null or Enemy ? 1
        : data.isSkillAttack && !(Owner is Player hero && hero.IsHoldChannelBasicAttack(data))
            ? KarmaRuntimeModifiers.GetDirectionalSkillDamageMultiplier(Owner.Direction)
        : KarmaRuntimeModifiers.GetDirectionalBasicAttackMultiplier(Owner.Direction);

    void ApplyOneTimeModifiers(ref DamageInfo info, AttackData data, IReadOnlyList<AttackModifier>? modifiers)
    {
        // Comparing with the count of a null list is false, so no list means no change.
        for (int i = 0; i < modifiers?.Count; i++)
        {
            AttackModifier modifier = modifiers[i];
            // Each percentage multiplies the amount left by the one before and is rounded at once:
            // 101 with two modifiers of 0.5 becomes 152, then 228. Wall breaking can only be
            // switched on here, and for a Player the hero decides by HitPoint, which must be set
            // by then.
            if (modifier.Type == BonusType.PercentDamage)
                info.DamageAmount = Whole((1 + modifier.Value) * info.DamageAmount);
            else if (modifier.Type == BonusType.DestroyWall)
                info.DestroyWall |= Owner is not Player hero || hero.ShouldApplyDestroyWall(data, info.HitPoint);
        }
    }

    /// <summary>Rounds halves to the even number. Damage that an int can't hold becomes the largest int.</summary>
    static int Whole(float damage) =>
        !(damage > 0) ? 0
        : damage >= int.MaxValue ? int.MaxValue
        : (int)MathF.Round(damage);

    /// <summary>
    /// A null list, or one without this type, gives 0, which leaves the sums in the callers
    /// unchanged.
    /// </summary>
    static float Sum(IReadOnlyList<AttackModifier>? modifiers, BonusType type)
    {
        float sum = 0;
        for (int i = 0; i < modifiers?.Count; i++)
            if (modifiers[i].Type == type)
                sum += modifiers[i].Value;
        return sum;
    }

    /// <summary>
    /// Only the presence of the type counts; the modifier's value is ignored.
    /// </summary>
    static bool Has(IReadOnlyList<AttackModifier>? modifiers, BonusType type)
    {
        for (int i = 0; i < modifiers?.Count; i++)
            if (modifiers[i].Type == type)
                return true;
        return false;
    }
}
