using System.Numerics;
using Engine;

/// <summary>From one use of an attack to the areas that hit and the modules that carry it.</summary>
public partial class AttackSystem
{
    public const float AreaAttackRepeatDelaySeconds = 0.15f;

    public event Action<AttackInstance, ModuleExecutor>? OnModuleSpawned;

    public void GenerateAttack(AttackData? attackData, GridEntity? originalGridEntity = null, AttackModifier? oneTimeModifier = null,
        TargetingResult? targetingResult = null, Vector3? visualPositionOverride = null) { }

    public void GenerateDuplicateProjectileAfterDelay(AttackData attackData, GridEntity? originalGridEntity, TargetingResult? targetingResult,
        float delaySeconds, Vector3? spawnPositionOverride = null) { }

    public void CreateModuleExecutor(AttackData attackData, GridEntity? originalGridEntity, SceneObject? targetTransform, Vector3 targetPosition,
        Vector3? spawnPositionOverride = null, IReadOnlyList<AttackModifier>? oneTimeModifiers = null, bool isDuplicateProjectile = false, int hitWaveSerial = -1,
        bool forceShadowFinisherBoomerang = false, bool forceShadowFinisherFlyToMark = false, Action? onShadowFinisherArrival = null) { }

    /// <summary>One area in the wave that is being generated.</summary>
    public void GenerateAttackTrigger(AttackData attackData, Vector3 targetPosition, Vector3 incomingDirection, bool spawnVisual = true,
        IReadOnlyList<AttackModifier>? oneTimeModifiers = null) { }

    public void GenerateModuleAttackTrigger(AttackData attackData, Vector3 targetPosition, Vector3 incomingDirection, int hitWaveSerial,
        IReadOnlyList<AttackModifier>? oneTimeModifiers = null, bool spawnVisual = true) { }

    /// <summary>An area that is turned to a side.</summary>
    public void GenerateCardinalAreaAttackTrigger(AttackData? attackData, Vector3 centerPosition, Vector2 cardinalDirection,
        IReadOnlyList<AttackModifier>? oneTimeModifiers = null, Vector3? visualPositionOverride = null, IDamageable? excludeFromHit = null,
        float? visualZRotationOverride = null) { }

    public void SpawnAttackEffect(AttackData attackData, Vector3 centerPosition, float zRotationDegrees = 0) { }

    protected void TellModuleSpawned(AttackInstance instance, ModuleExecutor executor) => OnModuleSpawned?.Invoke(instance, executor);
}
