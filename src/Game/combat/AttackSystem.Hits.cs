using System.Numerics;

/// <summary>One hit on one target, and its damage.</summary>
public partial class AttackSystem
{
    /// <summary>After a hit: the target and what it took.</summary>
    public event Action<IDamageable?, DamageInfo>? onAttackHit, onNormalAttackHit, onSkillAttackHit, onAreaAttackHit, onCriticalHit;

    /// <summary>Before the damage is counted: the moment to add bonuses for this hit.</summary>
    public event Action<IDamageable?, AttackInstance>? onBeforeAttackApplied;

    /// <summary>The wave for which <see cref="onBeforeAttackApplied"/> is being raised, or -1.</summary>
    public int ApplyingHitWaveSerial { get; private set; } = -1;

    public void OnTargetHit(IDamageable? target, AttackData attackData, Vector3 incomingDirection, Vector3 hitPoint,
        IReadOnlyList<AttackModifier>? oneTimeModifiers = null, Vector3? attackCenterPosition = null, int hitWaveSerial = 0) { }

    public DamageInfo CreateDamageInfo(IDamageable? target, AttackInstance attackInstance, Vector3? attackCenterPosition = null,
        IReadOnlyList<AttackModifier>? oneTimeModifiers = null) => default;

    /// <summary>Also for ticks of conditions, which are no hits of an attack.</summary>
    public void NotifyCriticalHit(IDamageable? target, DamageInfo info) => onCriticalHit?.Invoke(target, info);

    protected void TellBeforeHit(IDamageable? target, AttackInstance instance, int hitWaveSerial)
    {
        ApplyingHitWaveSerial = hitWaveSerial;
        try { onBeforeAttackApplied?.Invoke(target, instance); }
        finally { ApplyingHitWaveSerial = -1; }
    }

    protected void TellHit(IDamageable? target, AttackData data, DamageInfo info)
    {
        onAttackHit?.Invoke(target, info);
        Owner?.OnAttackHit(data, target, info);
        if (data.synergyTags.HasFlag(AttackSynergyTag.Area)) onAreaAttackHit?.Invoke(target, info);
        if (info.IsCritical) NotifyCriticalHit(target, info);
        if (info.IsPlayerNormalAttack) onNormalAttackHit?.Invoke(target, info);
        if (info.IsPlayerSkillAttack) onSkillAttackHit?.Invoke(target, info);
    }
}
