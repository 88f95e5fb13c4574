/// <summary>Strikes with the attack that it has in mind.</summary>
public class AttackAction : ActionSO
{
    public override void EnterAction(StateMachine machine)
    {
        if (Begin(machine) is not { } attack || !machine.Owner.PerformAttackAction(attack, null, () => Rest(machine)))
            machine.SetActionInProgress(false);
    }

    /// <summary>
    /// Turns to whom it sees. The attack is no longer in mind then, or it would strike again at somebody who has gone.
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
