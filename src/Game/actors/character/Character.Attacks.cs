using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Attacks, and those that carry it over some cells. What they hit is up to the <see cref="global::AttackSystem"/>.
/// </summary>
public abstract partial class Character
{
    const float SlowestAnimation = 0.01f,
        ShortestSlideStep = 0.01f;

    protected AttackData? activeMainAttack;

    /// <summary>How many blows the attack has had.</summary>
    protected int attackTimingIndex;
    protected Action? pendingOnAttackTiming;

    Routine? _fallbackTiming;

    public enum EnemyDashClipKind
    {
        Other = 0,
        DashReady = 1,
        Dash = 2,
        DashAttackHit = 3,
    }

    /// <summary>The attack that it is making, or else the one that it was granted last.</summary>
    protected internal AttackData? AttackInHand => activeMainAttack ?? AttackSystem.currentActionAttack;

    /// <summary>The attacks that it has tried since somebody last counted.</summary>
    public int AttackAttemptCount { get; protected set; }

    /// <summary>Where its attack comes from, if that isn't where it stands.</summary>
    public Grid? AttackOriginGridOverride { get; protected set; }

    public void ResetAttackAttemptCount() => AttackAttemptCount = 0;

    public virtual bool PerformAttackAction(
        AttackData? attackData,
        Action? onAttackStart = null,
        Action? onAttackComplete = null,
        Action? onAttackTiming = null
    )
    {
        // Asked first, or somebody busy would spend the cooldown on nothing.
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

    /// <summary>Slides ahead while its clip plays.</summary>
    public virtual bool PerformAnimDrivenDashAttackAction(
        AttackData? attackData,
        float moveStartDelay,
        float dashDuration,
        int maxTiles,
        Action? onStart = null,
        Action? onComplete = null
    )
    {
        if (attackData is null || !CanSetOut())
            return false;
        StopAction();
        if (GoesOnAfter(onStart))
            StartSlideAttack(attackData, Direction, maxTiles, moveStartDelay, dashDuration, onComplete);
        return true;
    }

    /// <summary>Slides back while it strikes, from where it stood or from where it lands.</summary>
    public virtual bool PerformAttackWithBackstepAction(
        AttackData? attackData,
        Direction backDir,
        int maxStep,
        float duration,
        float startDelay,
        bool generateAttackFromPreBackstepGrid,
        Action? onStart = null,
        Action? onComplete = null
    )
    {
        if (attackData is null || !CanSetOut())
            return false;
        StopAction();
        if (!GoesOnAfter(onStart) || ThisGrid is not { } start)
            return true;
        Grid landing = start;
        for (
            int step = 0;
            step < maxStep && Ahead(landing, backDir) is { IsWalkable: true } next && !next.HasMainObject();
            step++
        )
            landing = next;
        AttackOriginGridOverride = generateAttackFromPreBackstepGrid ? start : landing;
        StartSlideAttack(attackData, backDir, maxStep, startDelay, duration, onComplete);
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
            {
                if (IsDie || step.timingIndex != blow)
                    continue;
                if (AttackSystem.HasRegisteredEventAttack(step.eventAttackData))
                    AttackSystem.RequestEventAttack(step.eventAttackData);
                else
                    AttackSystem.GenerateAttack(step.eventAttackData, this);
            }
        }
        finally
        {
            _blowFrom = null;
        }
    }

    /// <summary>Told when one of its attacks has hit somebody.</summary>
    public virtual void OnAttackHit(AttackData attackData, IDamageable? target, DamageInfo damageInfo) { }

    public Vector3 GetAttackOriginWorldPosition() =>
        (AttackOriginGridOverride ?? ThisGrid)?.vector3Pos ?? new Vector3(Object.Position, 0);

    /// <summary>
    /// Whether its clips move it while it attacks: it has one for the blow, but none of the usual ones for the dash
    /// before.
    /// </summary>
    public static bool ShouldUseAnimDrivenDashAttack(Animator? animator)
    {
        if (animator is null)
            return false;
        bool hits = false;
        foreach ((string source, string clip) in animator.Replaced)
        {
            if (clip.Length == 0)
                continue;
            EnemyDashClipKind kind = ClassifyEnemyDashClipName(source);
            if (kind is EnemyDashClipKind.DashReady or EnemyDashClipKind.Dash)
                return false;
            hits |= kind == EnemyDashClipKind.DashAttackHit;
        }
        return hits;
    }

    /// <summary>Spends its cooldown. False while that still runs, and for an attack that it doesn't have.</summary>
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

    /// <summary>How the attack that has just begun is seen and heard.</summary>
    protected virtual void ShowAttack(AttackData attack, float seconds)
    {
        float velocity = UsableVelocity(EffectiveAttackVelocity);
        Animate(CharacterAnimID.AttackSpeed, velocity);
        Animator.Speed = Math.Max(velocity, SlowestAnimation);
    }

    /// <summary>The attack itself, at the moment of its blow.</summary>
    protected virtual void LetGo(AttackData attack) =>
        AttackSystem.GenerateAttack(attack, this, targetingResult: AimOf(attack));

    /// <summary>Where it strikes, if that isn't for the attack to find.</summary>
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
    /// Looks as things are during the blow, which may come from another cell than the one it stands on.
    /// </summary>
    protected T FromBlow<T>(Func<T> look)
    {
        _blowFrom = AttackOriginGridOverride;
        try
        {
            return look();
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

    static EnemyDashClipKind ClassifyEnemyDashClipName(string name)
    {
        const StringComparison Way = StringComparison.OrdinalIgnoreCase;
        if (name.Contains("DashAttackHit", Way))
            return EnemyDashClipKind.DashAttackHit;
        if (name.Contains("DashReady", Way))
            return EnemyDashClipKind.DashReady;
        bool isDash = name.Equals("Dash", Way) || name.StartsWith("Dash_", Way);
        return isDash ? EnemyDashClipKind.Dash : EnemyDashClipKind.Other;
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

    /// <summary>Lets the blow come after a while, for clips that don't say when they hit.</summary>
    IEnumerator Co_FallbackAttackTiming(AttackData expectedAttack, float delay)
    {
        yield return Wait.Seconds(delay);
        if (CurrentState == CharacterState.Attacking && activeMainAttack == expectedAttack && attackTimingIndex == 0)
            OnAttackTiming();
    }

    void StartSlideAttack(AttackData attack, Direction way, int cells, float delay, float duration, Action? onComplete)
    {
        if (!TryUse(attack))
        {
            AttackOriginGridOverride = null;
            // The action ends all the same, or whoever waits for its end would wait for ever.
            CompleteAction(onComplete);
            return;
        }
        float seconds = SecondsOf(attack),
            velocity = UsableVelocity(EffectiveAttackVelocity);
        TimeInCurrentAction = 0;
        CurrentState = CharacterState.Attacking;
        CurrentActionDuration = seconds;
        StartAction(
            Co_SlideAttack(attack, seconds, Co_Slide(way, cells, delay / velocity, duration / velocity), onComplete)
        );
    }

    IEnumerator Co_SlideAttack(AttackData attack, float seconds, IEnumerator slide, Action? onComplete)
    {
        RaiseAttack(attack, seconds, null);
        Routine sliding = Run(slide);
        try
        {
            yield return Wait.Seconds(seconds);
        }
        finally
        {
            sliding.Stop();
            LowerAttack(attack);
            AttackOriginGridOverride = null;
        }
        CompleteAction(onComplete);
    }

    IEnumerator Co_Slide(Direction way, int cells, float delay, float duration)
    {
        if (delay > 0)
            yield return Wait.Seconds(delay);
        if (duration <= 0)
            yield break;
        float stepSeconds = duration / cells;
        for (int step = 0; step < cells && !IsRooted && ThisGrid is { } from; step++)
        {
            if (Ahead(from, way) is not { IsWalkable: true } next || next.HasMainObject())
                yield break;
            MoveSystem.DashTo(next, MoveSystem.StepSeconds / Math.Max(stepSeconds, ShortestSlideStep));
            yield return Wait.Seconds(stepSeconds);
            LiftSprite(0);
        }
    }
}
