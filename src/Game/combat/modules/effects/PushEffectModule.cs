/*
 * Takes the first cell that the effect chooses, or else a free neighbour of the target that lies
 * closest to the push. Whom it may move is decided by KnockBackEffectModule. If no free cell is
 * found, the target stays.
 */
using System.Numerics;

/// <summary>Pushes the target by one cell, in another direction if the intended cell is blocked.</summary>
public sealed class PushEffectModule : BaseEffectModule
{
    public bool fallbackToAdjacentWhenBlocked = true;

    public override void Execute(EffectContext context)
    {
        if (KnockBackEffectModule.MovableTarget(context) is not { ThisGrid: { } from } target)
            return;
        Grid? cell = KnockBackEffectModule.FirstCell(context);
        if (cell is not { IsFree: true })
            cell = fallbackToAdjacentWhenBlocked
                ? FreeNeighbour(from, WayOf(from, cell, context.inComingDirection))
                : null;
        if (cell is not null)
            target.MoveSystem.PushMoveTo(cell, context.Caster);
    }

    /// <summary>
    /// The blocked cell gives the direction; without one, or if it is the target's own, the blow's
    /// direction counts unless it is almost zero.
    /// </summary>
    static Vector2 WayOf(Grid from, Grid? meant, Vector3 direction) =>
        meant is not null && meant != from ? new(meant.x - from.x, meant.y - from.y)
        : direction.LengthSquared() > 0.0001f ? new(direction.X, direction.Y)
        : default;

    /// <summary>The free neighbour closest to the direction of the push.</summary>
    static Grid? FreeNeighbour(Grid from, Vector2 way)
    {
        Grid? best = null;
        float most = 0;
        foreach (Vector2Int side in Grid.Sides)
        {
            if (GridRepository.Instance.GetGridAt(from.pos + side) is not { IsFree: true } cell)
                continue;
            // With a push of (1, 0), right scores 1, up and down 0, left -1. So the target goes
            // back only if nothing else is free, and on a tie the earlier side wins.
            float along = side.x * way.X + side.y * way.Y;
            if (best is null || along > most)
                (best, most) = (cell, along);
        }
        return best;
    }
}
