/*
 * Points a lobbed thing along its arc, using the arc's current point and one slightly further on.
 */
using System.Numerics;
using Engine;

/// <summary>A thrown thing that points to where it flies.</summary>
public sealed class FirecrackerBehaviorModule : LobBehaviorModule
{
    const float Ahead = 0.02f,
        TooNear = 0.01f;

    public bool rotateToDirection = true;

    /// <summary>In degrees.</summary>
    public float rotationOffset = -DrawnAngle;

    protected override void Turn(ModuleExecutor module, float part)
    {
        // At landing both points coincide, so the way is zero and the last angle stays.
        Vector3 way = ArcAt(module, MathF.Min(part + Ahead, 1)) - ArcAt(module, part);
        if (rotateToDirection && way.Length() > TooNear)
            (module.spawnedVisualObject ?? module.visual).Angle = Angles.Of(way) + rotationOffset;
    }
}
