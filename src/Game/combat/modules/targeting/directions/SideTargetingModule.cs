using System.Numerics;

/// <summary>To the left and to the right of somebody.</summary>
public abstract class SideTargetingModule : BaseTargetingModule
{
    const float TooShort = 1e-4f;

    public int lateralDistance = 1;

    /// <summary>The side that is nearest to the given way, or to where he looks.</summary>
    protected static Direction FacingOf(GridEntity entity, TargetingContext context)
    {
        // The four sides come first. Who looks any other way counts as looking up.
        Direction looks = entity.Direction <= Direction.Right ? entity.Direction : Direction.Up;
        Vector3 way = context.Way.LengthSquared() > TooShort ? context.Way : DirUtil.DirectionToVector3(looks);
        if (way.X * way.X + way.Y * way.Y < 1e-10f)
            return Direction.Up;
        if (MathF.Abs(way.X) >= MathF.Abs(way.Y))
            return way.X >= 0 ? Direction.Right : Direction.Left;
        return way.Y >= 0 ? Direction.Up : Direction.Down;
    }
}

/// <summary>The two cells beside the caster, as far as there are any.</summary>
public sealed class CasterSideTargetingModule : SideTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context)
    {
        if (EntityOf(context.caster) is not { } caster)
            return null;
        GridRepository cells = GridRepository.Instance;
        Direction facing = FacingOf(caster, context);
        List<Vector3> places = [];
        Add(places, cells.GetGridFrom(caster.ThisGrid, facing, LocalDirection.Left, lateralDistance));
        Add(places, cells.GetGridFrom(caster.ThisGrid, facing, LocalDirection.Right, lateralDistance));
        return ResultOf(places);
    }
}

/// <summary>Two places beside the target, also where no cells are.</summary>
public sealed class TargetSideTargetingModule : SideTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context)
    {
        if (EntityOf(context.target) is not { } target)
            return null;
        Vector3 ahead = DirUtil.DirectionToVector3(FacingOf(target, context)),
            middle = new(target.Object.Position, 0);
        Vector3 left = new Vector3(-ahead.Y, ahead.X, 0) * lateralDistance;
        return new([middle + left, middle - left]);
    }
}
