using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>Thrown in a high arc, it hits where it lands. Its shadow stays on the ground below.</summary>
public sealed class ParabolicBehaviorModule : BaseBehaviorModule
{
    /// <summary>The height of the arc, in cells.</summary>
    public float height = 5;

    public override void Execute(ModuleExecutor module)
    {
        // An arc that takes no time has already landed.
        float part = module.lifetime + Clock.Slack < module.duration ? module.lifetime / module.duration : 1;
        module.lifetime += module.Clock.Delta;
        module.Position = Vector3.Lerp(module.startPosition, module.targetPosition, part);
        module.visual.Position =
            module.Object.Position + new Vector2(0, part < 1 ? MathF.Sin(part * MathF.PI) * height : 0);
        if (part < 1)
            return;
        if (module.Context.OriginalGridEntity is { } thrower)
            CharacterAudio.TryPlayProjectileLandAt(thrower.Object, module.Object.Position);
        module.RequestColliderGeneration(module.Position);
        module.GenerateOnEndEffect();
    }
}
