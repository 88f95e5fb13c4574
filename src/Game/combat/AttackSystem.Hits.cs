using System.Numerics;

/// <summary>One hit on one target.</summary>
public partial class AttackSystem
{
    /// <summary>After a hit: the target and what it took.</summary>
    public event Action<IDamageable?, DamageInfo>? onAttackHit,
        onNormalAttackHit,
        onSkillAttackHit,
        onAreaAttackHit,
        onCriticalHit;

    /// <summary>Raised before the damage is calculated: the moment to add bonuses for this hit.</summary>
    public event Action<IDamageable?, AttackInstance>? onBeforeAttackApplied;

    /// <summary>The wave for which <see cref="onBeforeAttackApplied"/> is being raised, if any.</summary>
    public int ApplyingHitWaveSerial { get; private set; } = AttackInstance.NoHitWave;

    /// <summary>The owner has fallen, and the hero has won. Nothing of him hurts any more.</summary>
    bool IsBeaten => Owner is Enemy { IsDie: true } && CombatTargets.AreBeaten;

    // Blessings, karma and heroes hook into each of these moments, so their order must stay.
    // What depends on it is said at each step.
    public void OnTargetHit(
        IDamageable? target,
        AttackData attackData,
        Vector3 incomingDirection,
        Vector3 hitPoint,
        IReadOnlyList<AttackModifier>? oneTimeModifiers = null,
        Vector3? attackCenterPosition = null,
        int hitWaveSerial = AttackInstance.NoHitWave
    )
    {
        if (IsBeaten)
            return;
        AttackInstance instance = InstanceFor(attackData);
        int serial = hitWaveSerial == AttackInstance.NoHitWave ? _activeHitWaveSerial : hitWaveSerial;
        bool isInWave = serial != AttackInstance.NoHitWave;
        // First of all, since a second area of the same wave must not use up modifiers that are meant for one hit.
        if (isInWave && !instance.TryRegisterHit(target, serial))
            return;
        // Those who are told may still add such modifiers.
        TellBeforeHit(target, instance, serial);
        IReadOnlyList<AttackModifier>? oneTime = Join(oneTimeModifiers, instance.ConsumeOneTimeModifiers());

        DamageInfo info = CreateDamageInfo(target, instance, attackCenterPosition, oneTime);
        info.HitWaveSerial = serial;
        info.IncomingDirection = WayOfHit(incomingDirection, target);
        info.HitPoint = target is not null && hitPoint == default ? PlaceOf(target.Object) : hitPoint;
        ApplyOneTimeModifiers(ref info, attackData, oneTime);
        // Before the damage, which may kill the target. A dead one could neither be pushed nor poisoned.
        RunHitEffects(attackData, info, target?.Object);

        DamageTaken taken = target?.TakeDamage(info) ?? default;
        if (target is HealthSystem)
        {
            info.DamageToHealth = taken.Durability;
            info.DamageToShield = taken.Shield;
        }
        // Blocked or dodged: another area of the same wave may try again.
        if (isInWave && info.DamageAmount >= 1 && taken == default)
            instance.TryUnregisterHit(target, serial);
        ReportTickDamage(target, info);
        // Only known to those who are told below. Whoever hears of the damage itself finds both false.
        if (Owner is Player hero)
        {
            info.IsPlayerNormalAttack = hero.IsNormalAttackData(attackData);
            info.IsPlayerSkillAttack = hero.IsSkillAttackData(attackData);
        }
        TellHit(target, attackData, info);
    }

    /// <summary>Announces a critical hit. Conditions call it for their ticks, which are no hits of an attack.</summary>
    public void NotifyCriticalHit(IDamageable? target, DamageInfo info) => onCriticalHit?.Invoke(target, info);

    void TellBeforeHit(IDamageable? target, AttackInstance instance, int hitWaveSerial)
    {
        ApplyingHitWaveSerial = hitWaveSerial;
        try
        {
            onBeforeAttackApplied?.Invoke(target, instance);
        }
        finally
        {
            ApplyingHitWaveSerial = AttackInstance.NoHitWave;
        }
    }

    void TellHit(IDamageable? target, AttackData data, DamageInfo info)
    {
        onAttackHit?.Invoke(target, info);
        Owner?.OnAttackHit(data, target, info);
        if (data.synergyTags.HasFlag(AttackSynergyTag.Area))
            onAreaAttackHit?.Invoke(target, info);
        if (info.IsCritical)
            NotifyCriticalHit(target, info);
        if (info.IsPlayerNormalAttack)
            onNormalAttackHit?.Invoke(target, info);
        if (info.IsPlayerSkillAttack)
            onSkillAttackHit?.Invoke(target, info);
    }

    /// <summary>
    /// A hit without a direction of its own comes from the owner, or from the left if there is no owner.
    /// </summary>
    Vector3 WayOfHit(Vector3 given, IDamageable? target)
    {
        if (given.LengthSquared() >= TooShort)
            return Vector3.Normalize(given);
        return target is null || Owner is null ? Vector3.UnitX : WayTo(PlaceOf(target.Object));
    }

    /// <summary>
    /// Some conditions hurt by ticks that are attacks. Their damage is reported as that of the condition.
    /// </summary>
    void ReportTickDamage(IDamageable? target, in DamageInfo info)
    {
        if (
            info is not { AttackData: { applyDebuffDotDamageMultiplier: true } data, DamageAmount: >= 1 }
            || Owner is null
        )
            return;
        if (
            target?.Object.GetInParents<Character>() is { ConditionHandler: var conditions } suffering
            && conditions.TryFindTickAttackCondition(Owner, data, out ConditionData? condition, out int grade)
        )
            ConditionDotDamageInfo.NotifyApplied(suffering, Owner, info, condition, grade);
    }
}
