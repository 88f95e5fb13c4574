using System.Collections;
using Engine;

/// <summary>Another effect a moment later, which aims only when its time has come.</summary>
public sealed class DelayedEffectModule : BaseEffectModule
{
    /// <summary>In seconds.</summary>
    public float delayTime = 0.5f;
    public required BaseEffectModule realEffect;

    public override void Execute(EffectContext context) => context.RunOnCaster(Co_Execute(context));

    IEnumerator Co_Execute(EffectContext context)
    {
        Ref<SceneObject> target = context.TargetObject;
        yield return delayTime > 0 ? Wait.Seconds(delayTime) : null;
        if (context.Caster is { IsDie: true })
            yield break;
        // The body of the target may be somebody else by now.
        realEffect.Execute(context with { TargetObject = target.Now });
    }
}
