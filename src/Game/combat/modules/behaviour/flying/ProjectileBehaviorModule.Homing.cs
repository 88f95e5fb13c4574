/*
 * Bends a flight's direction towards an enemy without moving the executor. Steer gets its target
 * from Retarget and turns by no more than TurnSpeed allows in one step. Timers, target and
 * settings are read from the executor, so each flight steers on its own.
 */
using System.Numerics;
using Engine;

/// <summary>Steering towards the nearest enemy, for a while and until the first hit.</summary>
public sealed partial class ProjectileBehaviorModule
{
    const float TooNearSquared = 0.0001f;

    static bool IsSteering(ModuleExecutor module)
    {
        // With a start delay of 0.2 and a duration of 1, it steers from 0.2 until just before 1.2
        // seconds of flight. A duration of 0 sets no limit.
        float seconds = SecondsSteered(module);
        return !module.projectileHomingReleasedOnHit
            && seconds >= 0
            && (module.projectileHomingDuration <= 0 || seconds < module.projectileHomingDuration);
    }

    /// <summary>Negative until steering begins.</summary>
    static float SecondsSteered(ModuleExecutor module) =>
        module.lifetime - MathF.Max(module.projectileHomingStartDelay, 0);

    static void Steer(ModuleExecutor module)
    {
        if (Retarget(module) is not { } target)
            return;
        Vector2 wanted = target.Position - module.Object.Position,
            way = new(module.direction.X, module.direction.Y);
        if (wanted.LengthSquared() < TooNearSquared)
            return;
        // Radians for this step: 180 degrees per second over 0.02 seconds allow 3.6 degrees, about
        // 0.063.
        float most = TurnSpeed(module) * module.Clock.Delta * MathF.PI / 180;
        // The signed angle from the present way to the wanted one, between -π and π, so it turns
        // the shorter way round.
        float turn = MathF.Atan2(way.X * wanted.Y - way.Y * wanted.X, Vector2.Dot(way, wanted));
        way = Vector2.Transform(way, Matrix3x2.CreateRotation(Math.Clamp(turn, -most, most)));
        module.direction = new(way, 0);
    }

    /// <summary>In degrees per second. For a while after the impact delay, a different speed applies.</summary>
    static float TurnSpeed(ModuleExecutor module)
    {
        float elapsed = SecondsSteered(module),
            start = MathF.Max(module.projectileImpactHomingDelay, 0);
        bool isSharp = elapsed >= start && elapsed < start + module.projectileImpactHomingDuration;
        return MathF.Max(
            0,
            isSharp ? module.projectileImpactHomingTurnSpeedDegrees : module.projectileHomingTurnSpeedDegrees
        );
    }

    /// <summary>Keeps its target while that can be fought, then looks for the nearest one at intervals.</summary>
    static SceneObject? Retarget(ModuleExecutor module)
    {
        if (module.projectileHomingTarget.Now is { } known && CombatTargets.IsFoe(known))
            return known;
        // A remembered target that can't be fought any more is replaced at once, without waiting
        // for the timer.
        bool isLost = !module.projectileHomingTarget.Equals(default);
        module.projectileHomingRetargetTimer -= module.Clock.Delta;
        if (!isLost && module.projectileHomingRetargetTimer > 0)
            return null;
        module.projectileHomingRetargetTimer = module.projectileHomingRetargetInterval;
        SceneObject? found = FindNearestEnemy(module, module.projectileHomingSearchRadius);
        module.projectileHomingTarget = found;
        return found;
    }
}
