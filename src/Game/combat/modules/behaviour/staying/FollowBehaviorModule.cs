using System.Numerics;
using Engine;

/// <summary>Follows its target and hits once, when its time is over. Without a target it ends at once.</summary>
public sealed class FollowBehaviorModule : BaseBehaviorModule
{
    /// <summary>In cells per second.</summary>
    public float speed;
    public Vector2 offset;

    public override void Execute(ModuleExecutor module)
    {
        if (module.Context.TargetTransform is not { } target)
        {
            module.GenerateOnEndEffect();
            return;
        }
        Approach(module, new(target.Position + offset, 0), speed * module.Clock.Delta);
        module.lifetime += module.Clock.Delta;
        if (module.duration > module.lifetime + Clock.Slack)
            return;
        module.RequestColliderGeneration(module.Position);
        module.GenerateOnEndEffect();
    }
}
