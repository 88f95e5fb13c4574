using System.Collections;
using Engine;

/// <summary>From its last hit until its body is put away.</summary>
public partial class Enemy
{
    const float DieStateWaitSeconds = 0.35f, DieClipEnd = 0.99f, CorpseTintSeconds = 1;

    bool _isPreDeathTold;

    protected override void HandleDeath()
    {
        if (IsDie) return;
        TellPreDeath();
        base.HandleDeath();
        aiMachine?.OnDisableAI();
        if (Collider is not null) Collider.IsOn = false;
        ConditionHandler?.ReleaseAllConditions();
        EventManager.Instance?.OnEnemyDied?.Invoke(this);
        if (IsActive) Run(DieCoroutine());
    }

    protected virtual IEnumerator DieCoroutine()
    {
        yield return WaitUntilDieAnimationFinished();
        FinishDeathSequenceFromPoolOrCorpse();
    }

    protected IEnumerator WaitUntilDieAnimationFinished()
    {
        if (Animator is not { } animator) yield break;
        // Also in a pause or in slow motion it has begun to fall by then.
        for (double latest = Clock.RealTime + DieStateWaitSeconds; !IsInDieState() && !Clock.IsRealOver(latest);) yield return null;
        while (IsInDieState() && animator.Progress < DieClipEnd) yield return null;
    }

    protected bool IsInDieState() => Animator?.State.name == DieAnimID;

    protected void FinishDeathSequenceFromPoolOrCorpse()
    {
        IsDeathSequenceFinished = true;
        if (isRemainCorpse && DieGrid is { IsWalkable: true })
        {
            if (Animator is not null) Animator.IsOn = false;
            TintTo(remainCorpseColor, CorpseTintSeconds);
            return;
        }
        ResetAnimatorToIdle(true);
        Pool.Return(Object);
    }

    /// <summary>Once for each death, while it still stands on its cell.</summary>
    void TellPreDeath()
    {
        if (_isPreDeathTold) return;
        DieGrid = ThisGrid;
        (_isPreDeathTold, IsDeathSequenceFinished) = (true, false);
        EventManager.Instance?.OnEnemyPreDeath?.Invoke(this);
    }
}
