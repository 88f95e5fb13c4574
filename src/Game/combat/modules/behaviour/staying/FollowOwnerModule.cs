using System.Numerics;

/// <summary>Drifts after the one who made it, until somebody ends it. It never hits by itself.</summary>
public sealed class FollowOwnerModule : BaseBehaviorModule
{
    /// <summary>
    /// The part of the distance that it makes up for in a second. The speed of the attack goes before it.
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
