using System.Numerics;

/// <summary>Chooses places to the left and right of somebody.</summary>
public abstract class SideTargetingModule : BaseTargetingModule
{
    const float TooShort = 1e-4f;

    public int lateralDistance = 1;

    /// <summary>
    /// The one of the four directions that is nearest to the given one, or to where the entity looks.
    /// </summary>
    protected static Direction FacingOf(GridEntity entity, TargetingContext context)
    {
        // The enum begins with the four sides. Anything after them counts as looking up.
        Direction looks = entity.Direction <= Direction.Right ? entity.Direction : Direction.Up;
        Vector3 way = context.Way.LengthSquared() > TooShort ? context.Way : DirUtil.DirectionToVector3(looks);
        if (MathF.Abs(way.X) >= MathF.Abs(way.Y))
            return way.X >= 0 ? Direction.Right : Direction.Left;
        return way.Y >= 0 ? Direction.Up : Direction.Down;
    }
}
