/*
 * When it is damaged, Counter checks that no counterattack is under way and that the attack is
 * available, then starts Co_Counter. That stuns the beetle briefly, lifts the stun, marks the AI
 * as busy and strikes. Finish clears all of this: when the attack completes, when it can't start,
 * and when the beetle is disabled.
 */
using System.Collections;
using Engine;

/// <summary>Attacks anybody who hurts it, whenever its counterattack is ready.</summary>
public sealed class EnemyRhinoBeetle : Enemy
{
    static readonly object _hitCounterStunSource = new();

    public required AttackData hitCounterAttack;
    public float hitCounterSetupStunSeconds = 0.01f;

    Routine? _setup;
    bool _isCountering;

    bool IsReady => AttackSystem.GetAvailableActionAttacks().Contains(hitCounterAttack);

    public override bool Initialize(Grid? newGrid)
    {
        if (!base.Initialize(newGrid))
            return false;
        AttackSystem.RegisterAttack(AttackType.Action, hitCounterAttack);
        return true;
    }

    protected override void Enabled()
    {
        base.Enabled();
        HealthSystem.OnDamaged += Counter;
    }

    protected override void Disabled()
    {
        HealthSystem.OnDamaged -= Counter;
        Finish();
        base.Disabled();
    }

    void Counter(DamageInfo hit)
    {
        // An attack that was interrupted never calls Finish, so its state is checked as well.
        bool isStriking = _isCountering && (CurrentState != CharacterState.Idle || _setup is { HasEnded: false });
        if (isStriking || IsDie || !IsReady)
            return;
        _isCountering = true;
        _setup = Run(Co_Counter());
    }

    IEnumerator Co_Counter()
    {
        // The stun interrupts whatever it was doing.
        ConditionHandler.AddEffect(StatusType.Stun, 0, this, _hitCounterStunSource);
        yield return Wait.Seconds(hitCounterSetupStunSeconds);
        ConditionHandler.RemoveEffectsByOwner(_hitCounterStunSource);
        // Checked again, since it may have died or lost its readiness during the wait.
        if (!IsDie && IsReady && IsActionEnable())
        {
            aiMachine.SetActionInProgress(true);
            // Once the attack has started, Finish is left to its completion callback. If it is
            // refused, the call below does it.
            if (PerformAttackAction(hitCounterAttack, null, Finish))
                yield break;
        }
        Finish();
    }

    void Finish()
    {
        _isCountering = false;
        _setup?.Stop();
        // Stopping the routine during its wait would leave the stun in place, so it is lifted here
        // too.
        ConditionHandler.RemoveEffectsByOwner(_hitCounterStunSource);
        aiMachine.SetActionInProgress(false);
    }
}
