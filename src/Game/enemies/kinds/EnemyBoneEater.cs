using System.Collections;
using Engine;

/// <summary>
/// Waits in the ground, where shots miss it, and breaks out with a blow of its own. Once in its life it only seems to
/// die.
/// </summary>
public sealed class EnemyBoneEater : Enemy
{
    static readonly object _burrowStatusSource = new();

    public required AttackData emergeAttack;

    /// <summary>How it looks in the ground.</summary>
    public required Picture burrowed;

    /// <summary>So long it lies there after its false death, with that part of its health.</summary>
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
        (_fakeDeath, _fakeDeathUsed) = (null, false);
        if (!base.Initialize(newGrid))
            return false;
        if (HealthSystem is { } health)
        {
            health.OnFatalDamage -= FeignDeath;
            health.OnFatalDamage += FeignDeath;
        }
        AttackSystem?.RegisterAttack(AttackType.Action, emergeAttack);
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
        if (_isBurrowed && !IsDie)
        {
            Emerge();
            attackData = emergeAttack;
        }
        return base.PerformAttackAction(attackData, onAttackStart, onAttackComplete, onAttackTiming);
    }

    public override bool CanReceiveStatusEffect(StatusType status) =>
        IsInFakeDeath ? status is StatusType.None or StatusType.Burrow : base.CanReceiveStatusEffect(status);

    protected override bool ShouldPlaySpawnEncounterOnInitialize() => false;

    protected override void Created()
    {
        base.Created();
        _above = Renderer?.picture;
    }

    protected override void Disabled()
    {
        if (HealthSystem is { } health)
            health.OnFatalDamage -= FeignDeath;
        (_fakeDeath, _isBurrowed) = (null, false);
        ConditionHandler?.RemoveEffectsByOwner(_burrowStatusSource);
        base.Disabled();
    }

    void Burrow()
    {
        Hide();
        if (aiMachine is not { } mind)
            return;
        // Whoever held it still had meant the one above the ground.
        do mind.OnEnableAI();
        while (!mind.IsActiveAI);
    }

    void Hide()
    {
        _isBurrowed = true;
        if (ConditionHandler is { } conditions && !conditions.HasStatus(StatusType.Burrow))
            conditions.AddEffectUntilRemoved(StatusType.Burrow, 0, this, _burrowStatusSource);
        if (Renderer is not null)
            Renderer.picture = burrowed;
        ResetAnimatorToIdle(true);
    }

    void Emerge()
    {
        _isBurrowed = false;
        ConditionHandler?.RemoveEffectsByOwner(_burrowStatusSource);
        if (Renderer is not null)
            Renderer.picture = _above;
        ResetAnimatorToIdle(false);
    }

    bool FeignDeath(DamageInfo fatal)
    {
        if (IsDie || IsInFakeDeath)
            return IsInFakeDeath && HealthSystem?.IsImmortal == true;
        if (_fakeDeathUsed)
            return false;
        _fakeDeathUsed = true;
        _fakeDeath = Run(Co_FeignDeath());
        return true;
    }

    IEnumerator Co_FeignDeath()
    {
        if (HealthSystem is not { } health)
            yield break;
        CancelCurrentAction();
        ResetColorInstant();
        Emerge();
        ConditionHandler?.ReleaseAllConditions();
        aiMachine?.OnDisableAI();
        health.ApplyImmortal(float.MaxValue);
        Animator?.Play(DieAnimID);
        yield return Wait.Seconds(Animator?.Length ?? 1);
        health.SetCurrentHealth(Math.Max(1, MathF.Ceiling(fakeDeathHealPercent * health.MaxHp)), 0);
        health.ReleaseImmortal();
        SetGroggyAnimation(true);
        try
        {
            for (double end = Clock.Time + deadIdleDuration; !Clock.IsOver(end); )
            {
                if (IsDie)
                    yield break;
                yield return null;
            }
        }
        finally
        {
            SetGroggyAnimation(false);
        }
        health.SetCurrentHealth(health.MaxHp, 0);
        CancelCurrentAction();
        // From here on shots miss it, though it takes a moment to think of a blow.
        Hide();
        yield return Co_PlayTransform(reburrowIdleDelay);
        yield return Wait.Seconds(reburrowIdleDelay);
        if (!IsDie)
            Burrow();
    }
}
