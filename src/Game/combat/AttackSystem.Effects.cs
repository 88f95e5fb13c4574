using System.Collections;
using System.Numerics;
using Engine;

/// <summary>What is seen of an attack where it lands, and what else it does.</summary>
public partial class AttackSystem
{
    /// <param name="zRotationDegrees">0 for the way that the owner looks now, if the effect turns with him.</param>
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

    /// <summary>Returned by itself, or by whom it is handed to.</summary>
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

    /// <summary>Some attacks are shown elsewhere than they hit. False when there is nobody to show them at.</summary>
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
                Run(Co_ShowLater(data, place, delay));
            else
                SpawnAttackEffect(data, place);
        }
    }

    IEnumerator Co_ShowLater(AttackData data, Vector3 place, float delay)
    {
        yield return Wait.Seconds(delay);
        if (Owner is { IsAlive: true })
            SpawnAttackEffect(data, place);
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
