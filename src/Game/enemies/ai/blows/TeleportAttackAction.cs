using System.Collections;
using Engine;

/// <summary>An attack before or after which the enemy appears somewhere else.</summary>
public abstract class TeleportAttackAction : AttackAction
{
    protected const float VanishSeconds = 0.4f;

    /// <summary>Cells to each side, of which a free one is picked.</summary>
    public int teleportRange = 1;

    /// <summary>Around whom it sees, or else around itself.</summary>
    public bool isTargetBasedTeleport = true;

    /// <summary>Null: nothing is free there, and it stays.</summary>
    protected Grid? FindDestination(StateMachine machine, bool onlyStraight = false)
    {
        Character? middle = isTargetBasedTeleport ? machine.blackBoard.nearEenmyCharacter : machine.Owner;
        if (middle?.ThisGrid is not { } cell)
            return null;
        bool IsFree(Grid at) => at.IsWalkable && !at.HasMainObject();
        List<Grid> free = onlyStraight
            ? GridQuery.GetCrossGrids(cell, teleportRange, IsFree)
            : GridQuery.GetMatrixGrids(cell, teleportRange + 1, IsFree);
        return free.Count == 0 ? null : Game.Of<IChance>().Pick(free);
    }

    /// <summary>Plays its vanishing to the end.</summary>
    internal static IEnumerator Co_Vanish(Character owner, float secondsWithoutClip)
    {
        if (!owner.Animator.HasState(CharacterAnimID.TeleportStart))
            yield return Wait.Seconds(secondsWithoutClip);
        else
        {
            owner.Animator.Play(CharacterAnimID.TeleportStart);
            yield return Wait.Seconds(owner.Animator.Length);
        }
    }

    /// <summary>Brings back one whose vanishing was cut short.</summary>
    internal static void Show(Character owner)
    {
        if (!owner.IsDie && owner.Animator is { State.name: CharacterAnimID.TeleportStart } animator)
            animator.Play(CharacterAnimID.TeleportEnd);
    }
}
