using System.Numerics;
using Engine;

/// <summary>How an attack looks where it lands, and the additional effects that it causes.</summary>
public partial class AttackSystem
{
    /// <param name="zRotationDegrees">
    /// With 0 the effect turns to where the owner looks, if the attack asks for that.
    /// </param>
    public void SpawnAttackEffect(AttackData attackData, Vector3 centerPosition, float zRotationDegrees = 0) =>
        ShowLanding(
            attackData,
            centerPosition,
            zRotationDegrees == 0 ? AttackEffectAngle(attackData) : zRotationDegrees
        );

    static void ShowLanding(AttackData data, Vector3 place, float angle) =>
        AttackVisualEffectSpawner.Spawn(
            data,
            place,
            data.visualData.attackEffectPrefab,
            data.visualData.scaleEffectWithColliderRange,
            angle
        );

    /// <summary>
    /// Warns of the attack. The effect returns itself to the pool, unless an executor takes it over and does that.
    /// </summary>
    SceneObject? SpawnTelegraph(AttackData data, Vector3 place)
    {
        VisualData seen = data.visualData;
        return AttackVisualEffectSpawner.Spawn(
            data,
            place,
            seen.preparingEffectPrefab,
            seen.scalePrepareEffectWithColliderRange,
            seen.rotatePrepareEffectWithCasterDirection ? EffectAngle() : 0
        );
    }

    /// <summary>
    /// Shows the effects where the attack's visual targeting wants them, which may be elsewhere than where it hits.
    /// False if it has no such targeting, or that finds nothing.
    /// </summary>
    bool ShowAtVisualTargets(AttackData data, TargetingContext aim)
    {
        TargetingResult? found = data.visualData.visualTargetingModule?.FindTargets(aim);
        if (found is not ({ Targets.Count: > 0 } or { Positions.Count: > 0 }))
            return false;
        for (int i = 0; i < found.Targets?.Count; i++)
            if (found.Targets[i] is { IsAlive: true } target)
                Show(PlaceOf(target.Object));
        for (int i = 0; i < found.Positions?.Count; i++)
            Show(found.Positions[i]);
        return true;

        void Show(Vector3 place)
        {
            SpawnTelegraph(data, place);
            if (data.colliderData.SecondsToHit is > 0 and var delay && IsActive)
                After(delay, () => SpawnAttackEffect(data, place));
            else
                SpawnAttackEffect(data, place);
        }
    }

    float AttackEffectAngle(AttackData data) =>
        data.visualData.rotateAttackEffectWithCasterDirection ? EffectAngle() : 0;

    /// <summary>Effects are drawn pointing left.</summary>
    float EffectAngle() =>
        Owner?.Direction switch
        {
            Direction.Up => 270,
            Direction.Down => 90,
            Direction.Right => 180,
            _ => 0,
        };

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
