using System.Collections;
using Engine;

/// <summary>An attack before or after which the enemy appears somewhere else.</summary>
public abstract class TeleportAttackAction : AttackAction
{
    protected const float VanishSeconds = 0.4f;

    /// <summary>How far away it may appear, in cells. A free cell is picked at random.</summary>
    public int teleportRange = 1;

    /// <summary>Teleports near its target; otherwise near where it stands.</summary>
    public bool isTargetBasedTeleport = true;

    /// <summary>Null if it may appear on no cell there. The enemy then stays where it is.</summary>
    protected Grid? FindDestination(StateMachine machine, bool onlyStraight = false)
    {
        Character? middle = isTargetBasedTeleport ? machine.blackBoard.nearEenmyCharacter : machine.Owner;
        if (middle?.ThisGrid is not { } cell)
            return null;
        HashSet<Grid> near = Steps.CellsWithin(machine.Owner);
        bool MayAppear(Grid at) => near.Contains(at) && Steps.MayAppear(machine.Owner, at);
        List<Grid> free = onlyStraight
            ? GridQuery.GetCrossGrids(cell, teleportRange, MayAppear)
            : GridQuery.GetMatrixGrids(cell, teleportRange + 1, MayAppear);
        return free.Count == 0 ? null : Game.Of<IChance>().Pick(free);
    }

    /// <summary>Plays the vanishing animation to its end.</summary>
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

    /// <summary>Makes an enemy visible again whose teleport was cut short.</summary>
    internal static void Show(Character owner)
    {
        if (!owner.IsDie && owner.Animator is { State.name: CharacterAnimID.TeleportStart } animator)
            animator.Play(CharacterAnimID.TeleportEnd);
    }
}
