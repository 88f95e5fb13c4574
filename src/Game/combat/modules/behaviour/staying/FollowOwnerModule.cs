using System.Numerics;

/// <summary>Drifts after its owner until the code that made it ends it. It never hits.</summary>
public sealed class FollowOwnerModule : BaseBehaviorModule
{
    /// <summary>
    /// The fraction of the distance that it covers in a second. The attack's own speed replaces it, if there is one.
    /// </summary>
    public float speed = 3;
    public Vector2 offset;

    public override void Initialize(ModuleExecutor module, AttackExecutionContext context)
    {
        module.targetTransform = context.OwnerSystem.Object;
        module.speed = context.AttackData.behaviorSpeed > 0 ? context.AttackData.behaviorSpeed : speed;
    }

    public override void Execute(ModuleExecutor module)
    {
        if (module.targetTransform.Now is { } owner)
            module.Position = Vector3.Lerp(
                module.Position,
                new(owner.Position + offset, 0),
                Math.Min(module.speed * module.Clock.Delta, 1)
            );
    }
}
