using System.Collections;

/// <summary>It does one thing at a time, and each lasts its time.</summary>
public abstract partial class Character
{
    public CharacterState CurrentState { get; protected set; }

    /// <summary>In seconds, as is the time since the action began.</summary>
    public float CurrentActionDuration { get; protected set; }
    public float TimeInCurrentAction { get; protected set; }

    public virtual bool IsActionEnable() => false;

    /// <summary>Does nothing while it is busy or can't act.</summary>
    public virtual void BeginAction(CharacterState state, float duration, Action? onStart = null, Action? onComplete = null) { }

    protected virtual IEnumerator ActionRoutine(float duration, Action? onComplete) { yield break; }

    /// <summary>Back to idle at once; what would have followed the action doesn't.</summary>
    public virtual void CancelCurrentAction() { }

    /// <summary>Keeps the speeds of its clips up to date.</summary>
    protected virtual IEnumerator MyUpdate() { yield break; }

    protected virtual void AnimationSpeedRefresh() { }
}
