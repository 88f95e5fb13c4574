/*
 * Gives a circle its middle, radius and bounds in the world, from its object or directly for a
 * query.
 */
using System.Numerics;

namespace Engine;

public sealed class CircleShape : Shape
{
    public float radius = 0.5f;

    internal override void Place()
    {
        Matrix3x2 world = Object.ToWorld;
        // The longer axis counts, so under scales of 2 and 3 the circle stays round and its radius
        // triples.
        SetWorld(
            Vector2.Transform(offset, world),
            radius * Math.Max(new Vector2(world.M11, world.M12).Length(), new Vector2(world.M21, world.M22).Length())
        );
    }

    internal void SetWorld(Vector2 middle, float worldRadius)
    {
        (Middle, Radius) = (middle, worldRadius);
        (Least, Most) = (middle - new Vector2(worldRadius), middle + new Vector2(worldRadius));
    }
}
