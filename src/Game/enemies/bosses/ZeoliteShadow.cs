/*
 * Ends this enemy's life in one of two ways, told apart by _vanishesSilently. A completed attack
 * sets the flag and kills it, and HandleDeath then returns it to the pool without the base
 * handling. A death before that, such as the one at the end of Co_Live, goes through the base.
 */
using System.Collections;
using Engine;

/// <summary>Only lives for a few seconds, and disappears silently as soon as it has attacked.</summary>
public sealed class ZeoliteShadow : Enemy
{
    const float LifeSeconds = 6;

    bool _vanishesSilently;

    public override bool Initialize(Grid? newGrid)
    {
        if (!base.Initialize(newGrid))
            return false;
        _vanishesSilently = false;
        Run(Co_Live());
        return true;
    }

    public override bool PerformAttackAction(
        AttackData? attackData,
        Action? onAttackStart = null,
        Action? onAttackComplete = null,
        Action? onAttackTiming = null
    ) =>
        base.PerformAttackAction(
            attackData,
            onAttackStart,
            () =>
            {
                onAttackComplete?.Invoke();
                // Must be set before the kill, since HandleDeath reads it.
                _vanishesSilently = true;
                HealthSystem.ForceKill();
            },
            onAttackTiming
        );

    protected override void HandleDeath()
    {
        if (!_vanishesSilently)
        {
            base.HandleDeath();
            return;
        }
        // The base is skipped on this path, so the state, the cell and the return to the pool are
        // handled here.
        ResetRuntimeState();
        IsDie = true;
        GridClear();
        IsDeathSequenceFinished = true;
        Pool.Return(Object);
    }

    IEnumerator Co_Live()
    {
        yield return Wait.Seconds(LifeSeconds);
        // An attack that has begun may still end.
        while (CurrentState == CharacterState.Attacking)
            yield return null;
        // The attack that was waited for may have killed it already.
        if (!IsDie)
            HealthSystem.ForceKill();
    }
}
