/// <summary>
/// Pulls the target one cell towards the middle of the area that has hit it, if there is room. Bosses and large enemies
/// don't move.
/// </summary>
public sealed class PullEffectModule : BaseEffectModule
{
    public override void Execute(EffectContext context)
    {
        if (KnockBackEffectModule.MovableTarget(context) is not { ThisGrid: { } from } target)
            return;
        Vector2Int way = RoomRngKeyUtility.ToGridPos(context.AreaMiddle) - from.pos;
        Grid? aside = FreeCell(from, new(Math.Sign(way.x), 0)),
            upwards = FreeCell(from, new(0, Math.Sign(way.y)));
        // The longer axis first, so that repeated pulls lead straight to the middle.
        Grid? next = Math.Abs(way.x) >= Math.Abs(way.y) ? aside ?? upwards : upwards ?? aside;
        if (next is not null)
            target.MoveSystem.PushMoveTo(next, context.Caster);
    }

    static Grid? FreeCell(Grid from, Vector2Int step) =>
        step != default && GridRepository.Instance.GetGridAt(from.pos + step) is { IsFree: true } cell ? cell : null;
}
