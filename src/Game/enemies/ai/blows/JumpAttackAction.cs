using System.Collections;
using Engine;

/// <summary>Comes down on whom it has seen, after it has dived away. Its shadow grows first.</summary>
public sealed class JumpAttackAction : AttackAction
{
    public float shadowAppearTime;

    public override void EnterAction(StateMachine machine)
    {
        if (
            machine is { Owner: Enemy owner, blackBoard.nearEenmyCharacter.ThisGrid: { } below }
            && Begin(machine) is { } attack
        )
            machine.RunAction(Co_Jump(machine, owner, attack, BesideWalls(below)));
        else
            GiveUp(machine);
    }

    IEnumerator Co_Jump(StateMachine machine, Enemy owner, AttackData attack, Grid landing)
    {
        owner.Object.Position = Character.PlaceOf(landing);
        owner.ShrinkShadow(0, 1, shadowAppearTime, Ease.OutCubic);
        yield return Wait.Seconds(shadowAppearTime);
        if (
            !owner.PerformAttackFrom(
                landing,
                attack,
                () =>
                {
                    if (owner.Collider is { } body)
                        body.IsOn = true;
                    owner.HealthSystem?.ReleaseImmortal();
                },
                () =>
                {
                    // Up again and out of reach, until it lands where it came from.
                    if (owner.Collider is { } body)
                        body.IsOn = false;
                    if (owner.Animator is { } animator && animator.HasState(CharacterAnimID.Disappear))
                        animator.Play(CharacterAnimID.Disappear);
                    Rest(machine);
                }
            )
        )
            GiveUp(machine);
    }

    static void GiveUp(StateMachine machine)
    {
        (machine.Owner as Enemy)?.ComeBack();
        if (machine.blackBoard is { } known)
            known.disappearGrid = null;
        machine.SetActionInProgress(false);
    }

    /// <summary>Large ones would stand in the wall.</summary>
    static Grid BesideWalls(Grid landing)
    {
        GridRepository cells = GridRepository.Instance;
        for (Direction side = Direction.Up; side <= Direction.Right; side++)
            if (
                cells.GetGridInDirection(landing, side)?.GridEntity is Wall
                && cells.GetGridInDirection(landing, Character.GetOppositeDirection(side)) is { } away
            )
                landing = away;
        return landing;
    }
}
