using System.Numerics;
using Engine;

/// <summary>What is seen of an attack: the warning, and how it lands.</summary>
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
        SceneObject? shown = AttackVisualEffectSpawner.Spawn(
            data,
            place,
            seen.preparingEffectPrefab,
            seen.scalePrepareEffectWithColliderRange,
            seen.rotatePrepareEffectWithCasterDirection ? EffectAngle() : 0
        );
        if (Owner is Enemy foe && shown?.Get<DangerArea>() is { } red)
            red.IsHeavy = foe.IsHeavy(data.damageRate);
        return shown;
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
}
