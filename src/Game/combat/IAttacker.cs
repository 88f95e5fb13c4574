/*
 * Links attack areas to whoever strikes with them: AttackCollider spares targets of the same
 * Faction, despawns on a contact once Object is no longer alive, and reports its hits through
 * OnTargetHit.
 */
using System.Numerics;
using Engine;

/// <summary>An attacker, as hit areas and modules see it.</summary>
public interface IAttacker
{
    SceneObject Object { get; }
    Faction Faction { get; }

    void Initialize(Func<float> getAtkDmg, Func<float> getCritRate, Func<float> getCritDmg, Character? owner);

    void GenerateAttack(
        AttackData? attackData,
        GridEntity? originalGridEntity = null,
        AttackModifier? oneTimeModifier = null,
        TargetingResult? targetingResult = null,
        Vector3? visualPositionOverride = null
    );

    void PerformAttack(AttackData attackData);

    void GenerateAttackTrigger(
        AttackData attackData,
        Vector3 targetPosition,
        Vector3 incomingDirection,
        bool spawnVisual = true,
        IReadOnlyList<AttackModifier>? oneTimeModifiers = null
    );

    /// <summary>
    /// AttackCollider calls this at most once per target while armed, after checking faction,
    /// IsHittable and whether a hero has left the cell. It passes the area's place as
    /// attackCenterPosition, and the contact point as hitPoint.
    /// </summary>
    void OnTargetHit(
        IDamageable? target,
        AttackData attackData,
        Vector3 incomingDirection,
        Vector3 hitPoint,
        IReadOnlyList<AttackModifier>? oneTimeModifiers = null,
        Vector3? attackCenterPosition = null,
        int hitWaveSerial = AttackInstance.NoHitWave
    );

    DamageInfo CreateDamageInfo(
        IDamageable? target,
        AttackInstance attackInstance,
        Vector3? attackCenterPosition = null,
        IReadOnlyList<AttackModifier>? oneTimeModifiers = null
    );
}
