using System.Collections;
using Engine;

/// <summary>Teleports next to its target and attacks.</summary>
public sealed class TeleportThenAttackAction : TeleportAttackAction
{
    /// <summary>Only appears in the row or column of the target.</summary>
    public bool useCrossRange;

    /// <summary>Appears behind its target, if that cell is free.</summary>
    public bool isBehind;

    /// <summary>
    /// It waits for a while until it may appear beside its target. From where it stands it would strike the air.
    /// </summary>
    protected override bool ClosesWayOut(StateMachine machine, bool isImpatient = false) =>
        !isImpatient && FindPlace(machine) is null;

    protected override void Strike(StateMachine machine)
    {
        if (Begin(machine) is { } attack)
            machine.RunAction(Co_Attack(machine, machine.Enemy, attack));
        else
            machine.SetActionInProgress(false);
    }

    IEnumerator Co_Attack(StateMachine machine, Enemy owner, AttackData attack)
    {
        try
        {
            if (owner.teleportsAloud)
                owner.TryPlayMoveSound();
            yield return Co_Vanish(owner, VanishSeconds);
            owner.TeleportToGrid(FindPlace(machine));
            if (owner.teleportsAloud)
                owner.TryPlayDropSound();
        }
        finally
        {
            Show(owner);
        }
        if (owner.Animator is { State.name: CharacterAnimID.TeleportEnd } animator)
            yield return Wait.Seconds(animator.Length);
        owner.LookAtCharacter(machine.blackBoard.nearEenmyCharacter);
        if (!owner.PerformAttackAction(attack, null, () => Rest(machine)))
            machine.SetActionInProgress(false);
    }

    Grid? FindPlace(StateMachine machine) => FindBack(machine) ?? FindDestination(machine, useCrossRange);

    Grid? FindBack(StateMachine machine) =>
        isBehind
        && machine.blackBoard.nearEenmyCharacter is { ThisGrid: { } cell } seen
        && GridRepository.Instance.GetGridInDirection(cell, Character.GetOppositeDirection(seen.Direction)) is { } back
        && Steps.MayAppear(machine.Owner, back)
            ? back
            : null;
}
