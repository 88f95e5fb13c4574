using Engine;

/// <summary>
/// Throws the target to the first cell that the effect aims at, if that is free. Bosses and large ones stay.
/// </summary>
public sealed class KnockBackEffectModule : BaseEffectModule
{
    public override void Execute(EffectContext context)
    {
        if (
            context.TargetObject is not { IsAlive: true } target
            || !IsMovable(target)
            || FirstCell(context) is not { IsFree: true } cell
        )
            return;
        target.Get<CharacterMove>()?.PushMoveTo(cell, context.Caster);
    }

    internal static bool IsMovable(SceneObject target) =>
        target.GetInParents<EnemyBoss>() is null
        && (target.GetInParents<Character>() is not { } character || character.data.gridSize == new Vector2Int(1, 1));

    internal static Grid? FirstCell(EffectContext context) =>
        context.FindTargets()?.Positions is { Count: > 0 } places ? GridRepository.Instance.GetGridAt(places[0]) : null;
}
