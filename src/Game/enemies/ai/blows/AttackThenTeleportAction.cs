using System.Collections;
using Engine;

/// <summary>Attacks, then teleports away.</summary>
public sealed class AttackThenTeleportAction : TeleportAttackAction
{
    public float teleportDuration = 0.5f;

    protected override void Strike(StateMachine machine)
    {
        if (
            Begin(machine) is not { } attack
            || !machine.Owner.PerformAttackAction(attack, null, () => machine.RunAction(Co_Leave(machine)))
        )
            machine.SetActionInProgress(false);
    }

    IEnumerator Co_Leave(StateMachine machine)
    {
        Character owner = machine.Owner;
        if (FindDestination(machine) is { } goal)
        {
            owner.TeleportToGrid(goal);
            if (owner.Animator.HasState(CharacterAnimID.TeleportEnd))
                owner.Animator.Play(CharacterAnimID.TeleportEnd);
            yield return Wait.Seconds(teleportDuration);
        }
        Rest(machine);
    }
}
