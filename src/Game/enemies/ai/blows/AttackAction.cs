using System.Collections;
using Engine;

/// <summary>Uses the attack that the enemy has decided on.</summary>
public class AttackAction : ActionSO
{
    /// <summary>
    /// After waiting for so long it also strikes a hero who has stayed in the red or in a dead end. A crowd would look
    /// frozen.
    /// </summary>
    const float PatienceSeconds = 1.5f;

    /// <summary>How often it looks whether it may strike now.</summary>
    const float LookSeconds = 0.1f;

    /// <summary>It never leaves its cell, not even to let a hero out who is surrounded.</summary>
    public bool staysPut;

    public override void EnterAction(StateMachine machine)
    {
        if (ClosesWayOut(machine))
            machine.RunAction(Co_TakeTurn(machine));
        else
            Strike(machine);
    }

    protected virtual void Strike(StateMachine machine)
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

    protected virtual bool ClosesWayOut(StateMachine machine, bool isImpatient = false)
    {
        if (machine.blackBoard.possibleAttack is not { } attack)
            return false;
        // What it would strike depends on where it looks.
        machine.Owner.LookAtCharacter(machine.blackBoard.nearEenmyCharacter);
        return machine.Enemy.ClosesWayOut(attack, isImpatient);
    }

    IEnumerator Co_TakeTurn(StateMachine machine)
    {
        double end = machine.Clock.Time + PatienceSeconds;
        do
        {
            yield return Wait.Seconds(LookSeconds);
            if (!staysPut && Steps.LetOut(machine))
                yield break;
            if (!RecordPossibleAttack.StillReaches(machine))
            {
                machine.blackBoard.possibleAttack = null;
                machine.SetActionInProgress(false);
                yield break;
            }
        } while (ClosesWayOut(machine, isImpatient: machine.Clock.IsOver(end)));
        Strike(machine);
    }

    protected static void Rest(StateMachine machine)
    {
        machine.SetWaitTimer(machine.aiStats.attackDelay);
        machine.SetActionInProgress(false);
    }
}
