using System.Numerics;

/// <summary>Looks for the nearest opponent that isn't hidden by a wall.</summary>
public sealed class RecordNearCharacter : ActionSO
{
    public override void EnterAction(StateMachine machine)
    {
        Character owner = machine.Owner;
        AIBlackboard known = machine.blackBoard;
        Faction side = owner.AttackSystem.Faction;
        Character? nearest = Nearest(owner, side, machine.AiSightRange);
        known.nearEenmyCharacter = nearest;
        // The one it remembers may have changed sides since.
        if (known.lastSeenEnemyCharacter?.AttackSystem.Faction == side)
            known.ClearLastSeenEnemy();
        known.RecordLastSeenEnemy(nearest);
        owner.LookAtCharacter(nearest);
    }

    /// <summary>Of two that are equally near, the one further to the left counts, then the lower one.</summary>
    static Character? Nearest(Character owner, Faction side, int range)
    {
        if (owner.ThisGrid is not { } middle)
            return null;
        Character? nearest = null;
        float least = float.MaxValue;
        for (int x = middle.x - range + 1; x < middle.x + range; x++)
        for (int y = middle.y - range + 1; y < middle.y + range; y++)
        {
            if (
                GridRepository.Instance.GetGridAt(x, y)
                    is not { GridEntity: Character { AttackSystem: var other } seen } cell
                || other.Faction == side
            )
                continue;
            float distance = Vector2.DistanceSquared(seen.Object.Position, owner.Object.Position);
            if (distance < least && GridQuery.HasLineOfSight(middle, cell))
            {
                nearest = seen;
                least = distance;
            }
        }
        return nearest;
    }
}
