using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// The attacks of a character. What they hit is decided by the <see cref="global::AttackSystem"/>. Those that also move
/// it have a file of their own.
/// </summary>
public abstract partial class Character
{
    const float SlowestAnimation = 0.01f;

    protected AttackData? activeMainAttack;

    /// <summary>How many blows the attack has had.</summary>
    protected int attackTimingIndex;
    protected Action? pendingOnAttackTiming;

    Routine? _fallbackTiming;

    /// <summary>The attack that the character is making, or else the one that it was last allowed to make.</summary>
    protected internal AttackData? AttackInHand => activeMainAttack ?? AttackSystem.currentActionAttack;

    /// <summary>
    /// How many attacks the character has tried since the last <see cref="ResetAttackAttemptCount"/>.
    /// </summary>
    public int AttackAttemptCount { get; protected set; }

    /// <summary>The cell from which the attack comes, if the character doesn't stand there.</summary>
    public Grid? AttackOriginGridOverride { get; protected set; }

    public void ResetAttackAttemptCount() => AttackAttemptCount = 0;

    public virtual bool PerformAttackAction(
        AttackData? attackData,
        Action? onAttackStart = null,
        Action? onAttackComplete = null,
        Action? onAttackTiming = null
    )
    {
        // Asked first, or a busy character would use up the cooldown for nothing.
        if (attackData is null || !IsActionEnable())
            return false;
        float seconds = SecondsOf(attackData);
        if (!TryUse(attackData))
            return false;
        pendingOnAttackTiming = onAttackTiming;
        BeginAction(
            CharacterState.Attacking,
            seconds,
            () => RaiseAttack(attackData, seconds, onAttackStart),
            () =>
            {
                LowerAttack(attackData);
                onAttackComplete?.Invoke();
            }
        );
        return true;
    }

    /// <summary>
    /// The moment of a blow. The first one is the attack itself; later ones belong to its combo, if it has one.
    /// </summary>
    public virtual void OnAttackTiming()
    {
        if (AttackInHand is not { } attack)
            return;
        int blow = ++attackTimingIndex;
        _blowFrom = AttackOriginGridOverride;
        try
        {
            Action? atFirst = pendingOnAttackTiming;
            pendingOnAttackTiming = null;
            atFirst?.Invoke();
            if (attack.comboSteps.Count == 0 || blow == 1)
                LetGo(attack);
            foreach (ComboStep step in attack.comboSteps)
                if (!IsDie && step.timingIndex == blow)
                    LetGoOfCombo(step);
        }
        finally
        {
            _blowFrom = null;
        }
    }

    void LetGoOfCombo(ComboStep step)
    {
        if (AttackSystem.HasRegisteredEventAttack(step.eventAttackData))
            AttackSystem.RequestEventAttack(step.eventAttackData);
        else
            AttackSystem.GenerateAttack(step.eventAttackData, this);
    }

    /// <summary>Told when one of its attacks has hit somebody.</summary>
    public virtual void OnAttackHit(AttackData attackData, IDamageable? target, DamageInfo damageInfo) { }

    public Vector3 GetAttackOriginWorldPosition() =>
        (AttackOriginGridOverride ?? ThisGrid)?.vector3Pos ?? new Vector3(Object.Position, 0);

    /// <summary>
    /// Starts the cooldown of the attack. False while that still runs, and for an attack that the character doesn't
    /// have.
    /// </summary>
    protected virtual bool TryUse(AttackData attack)
    {
        AttackAttemptCount++;
        if (AttackSystem.RequestActionBasedAttack(attack))
            return true;
        ClearAttackSequence();
        return false;
    }

    /// <summary>How long the whole action takes.</summary>
    protected virtual float SecondsOf(AttackData attack) =>
        (attack.useAnimation && ClipOf(attack) is { } clip ? clip.Length : data.AttackSeconds)
        / UsableVelocity(EffectiveAttackVelocity);

    /// <summary>Lets the player see and hear the attack that has just begun.</summary>
    protected virtual void ShowAttack(AttackData attack, float seconds)
    {
        float velocity = UsableVelocity(EffectiveAttackVelocity);
        Animate(CharacterAnimID.AttackSpeed, velocity);
        Animator.Speed = Math.Max(velocity, SlowestAnimation);
    }

    /// <summary>Lets the attack out, at the moment of its blow.</summary>
    protected virtual void LetGo(AttackData attack) =>
        AttackSystem.GenerateAttack(attack, this, targetingResult: AimOf(attack));

    /// <summary>Where the attack strikes; null when it finds its targets itself.</summary>
    protected virtual TargetingResult? AimOf(AttackData attack) => null;

    protected virtual void ClearAttackSequence()
    {
        _fallbackTiming?.Stop();
        attackTimingIndex = 0;
        activeMainAttack = null;
        pendingOnAttackTiming = null;
        _fallbackTiming = null;
        AttackSystem.currentActionAttack = null;
    }

    protected Clip? ClipOf(AttackData attack) =>
        attack.animClip is { } name && (Renderer as Figure)?.picture?.Figure?.Build is { } build
            ? build.Clips.GetValueOrDefault(name)
            : null;

    protected static bool HasBlow(Clip clip)
    {
        foreach (ClipEvent moment in clip.Events)
            if (moment.Raise == BlowWord)
                return true;
        return false;
    }

    /// <summary>
    /// Finds what it would find during the blow, which may come from another cell than the one on which the character
    /// stands.
    /// </summary>
    protected TargetingResult? FindFromBlow(BaseTargetingModule module, TargetingContext aim)
    {
        _blowFrom = AttackOriginGridOverride;
        try
        {
            return module.FindTargets(aim);
        }
        finally
        {
            _blowFrom = null;
        }
    }

    protected void SetAttackAnimationParameter(AttackData attackData, bool active)
    {
        if (attackData.animName is not { Length: > 0 } name || !Animator.HasParameter(name))
            return;
        if (!attackData.useTriggerAnimationParameter)
            Animator.SetBool(name, active);
        else if (active)
            Animator.SetTrigger(name);
        else
            Animator.ResetTrigger(name);
    }

    void RaiseAttack(AttackData attack, float seconds, Action? onAttackStart)
    {
        activeMainAttack = attack;
        attackTimingIndex = 0;
        AttackSystem.PerformAttack(attack);
        SetAttackAnimationParameter(attack, true);
        ShowAttack(attack, seconds);
        onAttackStart?.Invoke();
        if (activeMainAttack == attack && ClipOf(attack) is { } clip && !HasBlow(clip))
            _fallbackTiming = Run(Co_FallbackAttackTiming(attack, seconds / 2));
    }

    void LowerAttack(AttackData attack)
    {
        ClearAttackSequence();
        SetAttackAnimationParameter(attack, false);
        Animator.Speed = 1;
    }

    /// <summary>Strikes after a while, for clips that don't say when they hit.</summary>
    IEnumerator Co_FallbackAttackTiming(AttackData expectedAttack, float delay)
    {
        yield return Wait.Seconds(delay);
        if (CurrentState == CharacterState.Attacking && activeMainAttack == expectedAttack && attackTimingIndex == 0)
            OnAttackTiming();
    }
}
