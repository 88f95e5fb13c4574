using System.Collections;
using Engine;

/// <summary>Runs another effect a moment later. That one only chooses its targets then.</summary>
public sealed class DelayedEffectModule : BaseEffectModule
{
    /// <summary>In seconds.</summary>
    public float delayTime = 0.5f;
    public required BaseEffectModule realEffect;

    public override void Execute(EffectContext context) => context.RunOnCaster(Co_Execute(context));

    IEnumerator Co_Execute(EffectContext context)
    {
        Ref<SceneObject> target = context.TargetObject;
        yield return Wait.Seconds(delayTime);
        if (context.Caster is { IsDie: true })
            yield break;
        // The pool may have given the target's body to somebody else by now.
        realEffect.Execute(context with { TargetObject = target.Now });
    }
}
