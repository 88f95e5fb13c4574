using System.Numerics;
using Engine;

/// <summary>
/// What an attack causes besides its damage, when it starts and when it hits. The pictures that are called effects too
/// are in the file on its looks.
/// </summary>
public partial class AttackSystem
{
    void RunStartEffects(AttackData data, Character owner)
    {
        foreach (EffectInfo effect in data.onStartEffects)
            if (Happens(effect.effectRate))
                RunEffect(effect, owner.Object, PlaceOf(owner.Object), default);
    }

    void RunHitEffects(AttackData data, in DamageInfo info, SceneObject? target)
    {
        foreach (EffectInfo effect in data.onHitEffects)
        {
            bool isMeant = effect.triggerType switch
            {
                EffectTriggerType.OnHit => true,
                EffectTriggerType.OnCriticalHit => info.IsCritical,
                EffectTriggerType.OnHitCharacter => target?.GetInParents<Character>() is not null,
                _ => false,
            };
            if (isMeant && Happens(effect.effectRate))
                RunEffect(effect, target, info.HitPoint, info.IncomingDirection, info.AttackCenterPosition);
        }
    }

    void RunEffect(
        in EffectInfo effect,
        SceneObject? target,
        Vector3 place,
        Vector3 direction,
        Vector3 middle = default
    ) =>
        effect.effectData.Execute(
            new EffectContext
            {
                CasterObject = Owner?.Object,
                TargetObject = target,
                effectPosition = place,
                inComingDirection = direction,
                AreaMiddle = middle,
                targetingData = effect.targetingData,
            }
        );

    /// <summary>100 always happens, 0 never.</summary>
    bool Happens(float percent) => percent >= 100 || percent > 0 && Game.Of<IChance>().NextDouble() * 100 < percent;
}
