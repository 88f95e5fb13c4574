using System.Numerics;
using Engine;

/// <summary>Staggers after its target, or after anybody who comes near, stings once and disappears.</summary>
public sealed class BeehiveBehaviorModule : BaseBehaviorModule
{
    const float SlowerWithoutTarget = 0.3f;

    /// <summary>The fraction of the turn towards its target that it makes up for in a second.</summary>
    public float homingSpeed = 10;
    public float noiseStrength = 0.5f;

    /// <summary>In cells.</summary>
    public float retargetSearchRadius = 4;
    public float retargetSearchInterval = 0.25f;

    public override void Execute(ModuleExecutor module)
    {
        SceneObject? target = Retarget(module);
        Vector3 wanted = target is null ? module.direction : Unit(PlaceOf(target) - module.Position);
        wanted = Unit(wanted + Stagger((float)module.Clock.Time) * noiseStrength);
        float turning = target is null ? homingSpeed * SlowerWithoutTarget : homingSpeed;
        module.direction = Turn(module.direction, wanted, Math.Min(turning * module.Clock.Delta, 1));
        GoStraight(module, module.speed);
        Face(module, module.direction);
        module.lifetime += module.Clock.Delta;
        if (module.lifetime + Clock.Slack < module.duration)
            return;
        if (module.Context.AttackData.visualData.attackEffectPrefab is { } effect)
            Pool.Get(effect, module.Object.Position);
        module.GenerateOnEndEffect();
    }

    public override void OnTriggerRequest(ModuleExecutor module, Shape other)
    {
        if (!CombatTargets.IsFoe(other.Object.GetInParents<IDamageable>()))
            return;
        module.RequestColliderGeneration(PlaceOf(other.Object));
        module.DespawnWithoutEndEffects();
    }

    /// <summary>Keeps its target while that can be fought, then looks for the nearest one at intervals.</summary>
    SceneObject? Retarget(ModuleExecutor module)
    {
        if (Quarry(module) is { } known)
            return known;
        module.retargetSearchTimer += module.Clock.Delta;
        if (module.retargetSearchTimer < retargetSearchInterval)
            return null;
        module.retargetSearchTimer = 0;
        SceneObject? nearest = FindNearestEnemy(module, retargetSearchRadius);
        module.targetTransform = nearest;
        return nearest;
    }

    /// <summary>
    /// From -0.5 to 0.5 on each axis. It only depends on time, so all bees stagger together like a swarm.
    /// </summary>
    static Vector3 Stagger(float time) =>
        new Vector3(MathF.Sin(time * 11) + MathF.Sin(time * 17.3f), MathF.Cos(time * 9) + MathF.Sin(time * 19.1f), 0)
        / 4;

    static Vector3 Turn(Vector3 from, Vector3 to, float part)
    {
        float turn = MathF.Atan2(from.X * to.Y - from.Y * to.X, Vector3.Dot(from, to)) * part;
        (float sin, float cos) = MathF.SinCos(turn);
        return new(from.X * cos - from.Y * sin, from.X * sin + from.Y * cos, 0);
    }
}
