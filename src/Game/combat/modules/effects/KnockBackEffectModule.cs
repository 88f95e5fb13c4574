using Engine;

/// <summary>
/// Throws the target to the first cell that the effect chooses, if that is free and not walled off from it. Bosses and
/// large enemies don't move.
/// </summary>
public sealed class KnockBackEffectModule : BaseEffectModule
{
    public override void Execute(EffectContext context)
    {
        if (
            MovableTarget(context) is { ThisGrid: { } from } target
            && FirstCell(context) is { IsFree: true } cell
            // A wide blow at a wall also hits whoever stands beside it, and behind it nobody could defeat him.
            && FreeCells.ReachFrom(from).Contains(cell)
        )
            target.MoveSystem.PushMoveTo(cell, context.Caster);
    }

    /// <summary>Null for things, and for bosses and large enemies, who can't be moved.</summary>
    internal static Character? MovableTarget(EffectContext context)
    {
        if (context.TargetObject is not { IsAlive: true } target || target.Get<Character>() is not { } character)
            return null;
        bool isSmall = character.data.gridSize == new Vector2Int(1, 1);
        return isSmall && character is not EnemyBoss ? character : null;
    }

    internal static Grid? FirstCell(EffectContext context) =>
        context.FindTargets()?.Positions is { Count: > 0 } places ? GridRepository.Instance.GetGridAt(places[0]) : null;
}
