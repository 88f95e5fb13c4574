using System.Numerics;

/// <summary>Looks around for somebody of another side. Walls hide them.</summary>
public sealed class RecordNearCharacter : ActionSO
{
    public override void EnterAction(StateMachine machine)
    {
        Character owner = machine.Owner;
        AIBlackboard known = machine.blackBoard;
        Faction side = owner.AttackSystem.Faction;
        Character? nearest = Nearest(owner, side, machine.AiSightRange);
        known.nearEenmyCharacter = nearest;
        // Whom it remembers may have come over to its side meanwhile.
        if (known.lastSeenEnemyCharacter?.AttackSystem.Faction == side)
            known.ClearLastSeenEnemy();
        known.RecordLastSeenEnemy(nearest);
        owner.LookAtCharacter(nearest);
    }

    /// <summary>Of two equally near ones the one further to the left, then the lower one.</summary>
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
