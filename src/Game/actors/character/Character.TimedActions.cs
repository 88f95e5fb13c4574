using System.Collections;
using Engine;

/// <summary>A character does one thing at a time, and each lasts its time.</summary>
public abstract partial class Character
{
    const float RefreshSeconds = 0.1f;

    /// <summary>Seconds of its clips at speed 1, from which follows how fast they play.</summary>
    protected float moveClipLength = 0.4f,
        attackClipLength = 0.5f,
        skillClipLength = 0.4f;

    Routine? _action;

    // Goes up with each action that begins or ends. If it has changed after a callback, that has cut the action short.
    int _actionNumber;

    public CharacterState CurrentState { get; protected set; }

    /// <summary>How long the present action lasts, and for how long it has run, in seconds.</summary>
    public float CurrentActionDuration { get; protected set; }
    public float TimeInCurrentAction { get; protected set; }

    protected float MoveSeconds => data.stepSeconds / UsableVelocity(EffectiveMoveVelocity);

    protected bool IsRooted => ConditionHandler.HasStatus(StatusType.Root);

    public virtual bool IsActionEnable() =>
        CurrentState == CharacterState.Idle && !MoveSystem.noJumpFlag && !ConditionHandler.IsHelpless;

    /// <summary>Does nothing while it is busy or can't act.</summary>
    public virtual void BeginAction(
        CharacterState state,
        float duration,
        Action? onStart = null,
        Action? onComplete = null
    )
    {
        if (!IsActionEnable())
            return;
        StopAction();
        CurrentState = state;
        CurrentActionDuration = duration;
        TimeInCurrentAction = 0;
        if (GoesOnAfter(onStart))
            StartAction(ActionRoutine(duration, () => CompleteAction(onComplete)));
    }

    protected virtual IEnumerator ActionRoutine(float duration, Action onComplete)
    {
        yield return Wait.Seconds(duration);
        onComplete();
    }

    /// <summary>Back to idle at once; what would have followed the action doesn't.</summary>
    public virtual void CancelCurrentAction()
    {
        StopAction();
        // Without this the animator would go on with a blow that never comes. In any other action its speed stays as it
        // is, so that a frozen character doesn't move.
        if (activeMainAttack is { } attack)
            LowerAttack(attack);
        else
            ClearAttackSequence();
        AttackOriginGridOverride = null;
        CurrentState = CharacterState.Idle;
    }

    /// <summary>Also stops showing what it was doing.</summary>
    internal void BreakOff()
    {
        CancelCurrentAction();
        ResetAnimatorToIdle(true);
        ResetColorInstant();
        ConditionHandler.ShowHelplessness();
    }

    protected override void Update()
    {
        if (CurrentState != CharacterState.Idle)
            TimeInCurrentAction += Clock.Delta;
    }

    /// <summary>Keeps the speeds of its clips up to date.</summary>
    protected virtual IEnumerator MyUpdate()
    {
        while (true)
        {
            if (!GameManager.Instance.InGamePlayPauseCheck())
                AnimationSpeedRefresh();
            // Counts by itself instead of making a wait each time, so that a calm room allocates nothing.
            double next = Clock.Time + RefreshSeconds;
            while (!Clock.IsOver(next))
                yield return null;
        }
    }

    protected virtual void AnimationSpeedRefresh()
    {
        float moveSeconds = MoveSeconds,
            attackSeconds = data.AttackSeconds / UsableVelocity(EffectiveAttackVelocity);
        if (moveSeconds > 0)
            Animate(CharacterAnimID.MoveSpeed, moveClipLength / moveSeconds);
        // A blow that has begun keeps its speed.
        if (attackSeconds > 0 && CurrentState != CharacterState.Attacking)
            Animate(CharacterAnimID.AttackSpeed, attackClipLength / attackSeconds);
        Animate(CharacterAnimID.SkillSpeed, 1);
    }

    /// <summary>Runs these steps as the action, in place of one that may be running.</summary>
    protected void StartAction(IEnumerator steps)
    {
        StopAction();
        int number = _actionNumber;
        Routine started = Run(steps);
        if (number != _actionNumber)
            started.Stop();
        else
            _action = started;
    }

    protected void StopAction()
    {
        _actionNumber++;
        Routine? running = _action;
        _action = null;
        running?.Stop();
    }

    /// <summary>
    /// The last call of every action. The next one may begin inside the callback, and can be cancelled like any other.
    /// </summary>
    protected void CompleteAction(Action? onComplete)
    {
        if (IsDie)
            return;
        _action = null;
        _actionNumber++;
        CurrentState = CharacterState.Idle;
        onComplete?.Invoke();
    }

    /// <summary>A speed of nothing or less counts as 1.</summary>
    protected static float UsableVelocity(float velocity) => velocity > 0 ? velocity : 1;

    /// <summary>False when the callback has cancelled what was about to begin, or began something else.</summary>
    bool GoesOnAfter(Action? onStart)
    {
        int number = _actionNumber;
        onStart?.Invoke();
        return number == _actionNumber && !IsDie;
    }
}
