/// <summary>Appears on its target, hits once, and then follows it for the rest of its time.</summary>
public sealed class SoulTrackerCloakBehaviorModule : BaseBehaviorModule
{
    /// <summary>In cells per second.</summary>
    public float followSpeed = 10;

    public override void Initialize(ModuleExecutor module, AttackExecutionContext context)
    {
        if (context.TargetTransform is { } target)
            module.targetPosition = PlaceOf(target);
        module.MoveTo(module.targetPosition);
        module.RequestColliderGeneration(module.Position);
    }

    public override void Execute(ModuleExecutor module)
    {
        if (module.Context.TargetTransform is { } target)
        {
            module.targetPosition = PlaceOf(target);
            Approach(module, module.targetPosition, followSpeed * module.Clock.Delta);
        }
        Age(module);
    }
}
