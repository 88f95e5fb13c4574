using System.Collections;
using Engine;

/// <summary>Comes down on whom it has seen, after it has dived away. Its shadow grows first.</summary>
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
                    // Up again and out of reach, until it lands where it came from.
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

    /// <summary>Away from the walls, or a large enemy would stand in them.</summary>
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
