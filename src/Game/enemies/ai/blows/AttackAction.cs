/// <summary>Uses the attack that the enemy has decided on.</summary>
public class AttackAction : ActionSO
{
    public override void EnterAction(StateMachine machine)
    {
        if (Begin(machine) is not { } attack || !machine.Owner.PerformAttackAction(attack, null, () => Rest(machine)))
            machine.SetActionInProgress(false);
    }

    /// <summary>
    /// Turns to the target and takes the attack from the blackboard. It is removed there, or the enemy would use it
    /// again even if its target has gone.
    /// </summary>
    protected static AttackData? Begin(StateMachine machine)
    {
        AIBlackboard known = machine.blackBoard;
        if (known.possibleAttack is not { } attack)
            return null;
        known.possibleAttack = null;
        known.isActionInProgress = true;
        machine.Owner.LookAtCharacter(known.nearEenmyCharacter);
        return attack;
    }

    protected static void Rest(StateMachine machine)
    {
        machine.SetWaitTimer(machine.aiStats.attackDelay);
        machine.SetActionInProgress(false);
    }
}
