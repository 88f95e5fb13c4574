using System.Numerics;
using Engine;

/// <summary>Places in a fan, from its right edge to its left one.</summary>
public abstract class ShotgunSpreadTargetingModule : BaseTargetingModule
{
    const float TooShort = 1e-6f;

    public int pelletCount = 3;

    /// <summary>The angle of the whole fan, in degrees.</summary>
    public float spreadAngle = 30;

    /// <summary>In cells.</summary>
    public float distance = 2;

    /// <summary>
    /// Lets the fan start at the caster if there is no target. Only counts for fans that start at the target.
    /// </summary>
    public bool fallbackToCaster = true;

    public override void Check(ContentCheck check)
    {
        check.That(pelletCount >= 1, pelletCount);
        check.That(spreadAngle is >= 0 and <= 180, spreadAngle);
    }

    protected TargetingResult? FanFrom(SceneObject? origin, TargetingContext context)
    {
        if (origin is not { IsAlive: true })
            return null;
        Vector2 way = Planar(AimFrom(origin, context));
        float step = pelletCount >= 2 ? spreadAngle / (pelletCount - 1) : 0;
        var places = new List<Vector3>(pelletCount);
        for (int i = 0; i < pelletCount; i++)
        {
            // A single pellet flies along the right edge. Attacks are tuned to that.
            (float sin, float cos) = MathF.SinCos((step * i - spreadAngle / 2) * MathF.PI / 180);
            places.Add(
                new(origin.Position + new Vector2(way.X * cos - way.Y * sin, way.X * sin + way.Y * cos) * distance, 0)
            );
        }
        return new(places);
    }

    static Vector3 AimFrom(SceneObject origin, TargetingContext context)
    {
        if (context.Way.LengthSquared() > TooShort)
            return context.Way;
        if (
            context is { caster: { IsAlive: true } caster, target: { IsAlive: true } target }
            && Vector2.DistanceSquared(caster.Position, target.Position) > TooShort
        )
            return new(target.Position - caster.Position, 0);
        if (EntityOf(origin) is { } entity)
            return DirUtil.DirectionToVector3(entity.Direction);
        return new(Angles.WayOf(origin.Angle), 0);
    }

    static Vector2 Planar(Vector3 aim)
    {
        var way = new Vector2(aim.X, aim.Y);
        return way.LengthSquared() > TooShort ? Vector2.Normalize(way) : default;
    }
}
