/// <summary>
/// Draws the target one cell towards the middle of the area that has hit it, if there is room. Bosses and large ones
/// stay.
/// </summary>
public sealed class PullEffectModule : BaseEffectModule
{
    public override void Execute(EffectContext context)
    {
        if (
            context.TargetObject is not { IsAlive: true } target
            || !KnockBackEffectModule.IsMovable(target)
            || target.GetInParents<Character>() is not { ThisGrid: { } from }
        )
            return;
        Vector2Int way = RoomRngKeyUtility.ToGridPos(context.AreaMiddle) - from.pos;
        var (aside, upwards) = (new Vector2Int(Math.Sign(way.x), 0), new Vector2Int(0, Math.Sign(way.y)));
        // The longer way first, so that whoever is pulled again and again comes straight in.
        (Vector2Int first, Vector2Int then) = Math.Abs(way.x) >= Math.Abs(way.y) ? (aside, upwards) : (upwards, aside);
        if ((FreeCell(from, first) ?? FreeCell(from, then)) is { } cell)
            target.Get<CharacterMove>()?.PushMoveTo(cell, context.Caster);
    }

    static Grid? FreeCell(Grid from, Vector2Int step) =>
        step != default && GridRepository.Instance.GetGridAt(from.pos + step) is { IsFree: true } cell ? cell : null;
}
