using System.Collections;
using Engine;

/// <summary>Drops onto its target after it has vanished. Its growing shadow warns of that.</summary>
public sealed class JumpAttackAction : AttackAction
{
    public float shadowAppearTime;

    public override void EnterAction(StateMachine machine)
    {
        if (machine.blackBoard.nearEenmyCharacter is { ThisGrid: { } below } && Begin(machine) is { } attack)
            machine.RunAction(Co_Jump(machine, machine.Enemy, attack, BesideWalls(below)));
        else
            GiveUp(machine);
    }

    IEnumerator Co_Jump(StateMachine machine, Enemy owner, AttackData attack, Grid landing)
    {
        owner.Object.Position = Character.PlaceOf(landing);
        owner.Shadow.Scale(0, 1, shadowAppearTime, Ease.OutCubic);
        yield return Wait.Seconds(shadowAppearTime);
        if (
            !owner.PerformAttackFrom(
                landing,
                attack,
                onAttackStart: () =>
                {
                    owner.Collider.IsOn = true;
                    owner.HealthSystem.ReleaseImmortal();
                },
                onAttackComplete: () =>
                {
                    // It can't be reached any more until a later action brings it back to where it came from.
                    owner.Collider.IsOn = false;
                    owner.Animator.Play(CharacterAnimID.Disappear);
                    Rest(machine);
                }
            )
        )
            GiveUp(machine);
    }

    static void GiveUp(StateMachine machine)
    {
        machine.Enemy.ComeBack();
        machine.blackBoard.disappearGrid = null;
        machine.SetActionInProgress(false);
    }

    /// <summary>A cell away from any walls, since a large enemy would otherwise land in them.</summary>
    static Grid BesideWalls(Grid below)
    {
        GridRepository cells = GridRepository.Instance;
        Grid landing = below;
        for (Direction side = Direction.Up; side <= Direction.Right; side++)
            if (
                cells.GetGridInDirection(landing, side)?.GridEntity is Wall
                && cells.GetGridInDirection(landing, Character.GetOppositeDirection(side)) is { } away
            )
                landing = away;
        return landing;
    }
}
