using System.Collections;
using Engine;

/// <summary>Strikes, and is somewhere else.</summary>
public sealed class AttackThenTeleportAction : TeleportAttackAction
{
    public float teleportDuration = 0.5f;

    public override void EnterAction(StateMachine machine)
    {
        if (
            Begin(machine) is not { } attack
            || machine.Owner is not { } owner
            || !owner.PerformAttackAction(attack, null, () => machine.RunAction(Co_Leave(machine, owner)))
        )
            machine.SetActionInProgress(false);
    }

    IEnumerator Co_Leave(StateMachine machine, Character owner)
    {
        if (FindDestination(machine) is { } goal)
        {
            owner.TeleportToGrid(goal);
            if (owner.Animator is { } animator && animator.HasState(CharacterAnimID.TeleportEnd))
                animator.Play(CharacterAnimID.TeleportEnd);
            yield return Wait.Seconds(Math.Max(0, teleportDuration));
        }
        Rest(machine);
    }
}
