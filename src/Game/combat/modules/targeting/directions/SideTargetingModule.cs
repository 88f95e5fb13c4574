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
        if (MathF.Abs(way.X) >= MathF.Abs(way.Y))
            return way.X >= 0 ? Direction.Right : Direction.Left;
        return way.Y >= 0 ? Direction.Up : Direction.Down;
    }
}
