using System.Collections;
using Engine;

/// <summary>
/// Waits in the ground, where projectiles miss it, and emerges with an attack. Once in its life it only pretends to
/// die.
/// </summary>
public sealed class EnemyBoneEater : Enemy
{
    static readonly object _burrowStatusSource = new();

    public required AttackData emergeAttack;

    /// <summary>Its picture while it is in the ground.</summary>
    public required Picture burrowed;

    /// <summary>How long it pretends to be dead, and which part of its health it has meanwhile.</summary>
    public float deadIdleDuration = 5,
        fakeDeathHealPercent = 0.5f;
    public float reburrowIdleDelay = 0.5f;

    Picture? _above;
    Routine? _fakeDeath;
    bool _isBurrowed,
        _fakeDeathUsed;

    bool IsInFakeDeath => _fakeDeath is { HasEnded: false };

    public override bool Initialize(Grid? newGrid)
    {
        _fakeDeath?.Stop();
        _fakeDeathUsed = false;
        if (!base.Initialize(newGrid))
            return false;
        HealthSystem.OnFatalDamage -= FeignDeath;
        HealthSystem.OnFatalDamage += FeignDeath;
        AttackSystem.RegisterAttack(AttackType.Action, emergeAttack);
        Burrow();
        return true;
    }

    public override bool PerformAttackAction(
        AttackData? attackData,
        Action? onAttackStart = null,
        Action? onAttackComplete = null,
        Action? onAttackTiming = null
    )
    {
        if (!_isBurrowed || IsDie)
            return base.PerformAttackAction(attackData, onAttackStart, onAttackComplete, onAttackTiming);
        Emerge();
        return base.PerformAttackAction(emergeAttack, onAttackStart, onAttackComplete, onAttackTiming);
    }

    public override bool CanReceiveStatusEffect(StatusType status) =>
        IsInFakeDeath ? status is StatusType.None or StatusType.Burrow : base.CanReceiveStatusEffect(status);

    protected override bool ShouldPlaySpawnEncounterOnInitialize() => false;

    protected override void Created()
    {
        base.Created();
        _above = Renderer.picture;
    }

    void Burrow()
    {
        Hide();
        // In the ground it must think again, however often something has put it to sleep before.
        aiMachine.WakeFully();
    }

    void Hide()
    {
        _isBurrowed = true;
        if (!ConditionHandler.HasStatus(StatusType.Burrow))
            ConditionHandler.AddEffectUntilRemoved(StatusType.Burrow, 0, this, _burrowStatusSource);
        Renderer.picture = burrowed;
        ResetAnimatorToIdle(true);
    }

    void Emerge()
    {
        _isBurrowed = false;
        ConditionHandler.RemoveEffectsByOwner(_burrowStatusSource);
        Renderer.picture = _above;
        ResetAnimatorToIdle(false);
    }

    bool FeignDeath(DamageInfo fatal)
    {
        // A fatal hit while it pretends to be dead really kills it. Only while it still falls is it immortal: the hit
        // that felled it may have come within another one, which asks here too.
        if (IsInFakeDeath)
            return HealthSystem.IsImmortal;
        if (IsDie || _fakeDeathUsed)
            return false;
        _fakeDeathUsed = true;
        _fakeDeath = Run(Co_FeignDeath());
        return true;
    }

    IEnumerator Co_FeignDeath()
    {
        CancelCurrentAction();
        ResetColorInstant();
        Emerge();
        ConditionHandler.ReleaseAllConditions();
        aiMachine.OnDisableAI();
        HealthSystem.ApplyImmortal(float.MaxValue);
        Animator.Play(DieAnimID);
        yield return Wait.Seconds(Animator.Length);
        HealthSystem.SetCurrentHealth(Math.Max(1, MathF.Ceiling(fakeDeathHealPercent * HealthSystem.MaxHp)), 0);
        HealthSystem.ReleaseImmortal();
        SetGroggyAnimation(true);
        try
        {
            for (double end = Clock.Time + deadIdleDuration; !IsDie && !Clock.IsOver(end); )
                yield return null;
        }
        finally
        {
            SetGroggyAnimation(false);
        }
        if (IsDie)
            yield break;
        HealthSystem.SetCurrentHealth(HealthSystem.MaxHp, 0);
        CancelCurrentAction();
        // From here on projectiles miss it, though it can't attack yet.
        Hide();
        yield return Co_PlayTransform(reburrowIdleDelay);
        yield return Wait.Seconds(reburrowIdleDelay);
        if (!IsDie)
            Burrow();
    }
}
