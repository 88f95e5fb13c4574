using System.Numerics;
using Engine;

/// <summary>
/// The state of one flight. All flights of an attack share its behaviour module, so the module stores nothing itself
/// and works with these fields. A module that needs more has a class for it: see <see cref="Keep{T}"/>.
/// </summary>
public partial class ModuleExecutor
{
    object? _kept;

    /// <summary>
    /// State of this flight that only its module needs. It is made when the module first asks, and is new for each
    /// flight.
    /// </summary>
    public T Keep<T>()
        where T : class, new() => _kept as T ?? (T)(_kept = new T());

    /// <summary>In seconds: how long the flight has lasted, and when it ends.</summary>
    public float lifetime { get; set; }
    public float duration { get; set; }

    /// <summary>In cells per second.</summary>
    public float speed { get; set; }
    public Ref<SceneObject> targetTransform { get; set; }
    public Vector3 targetPosition { get; set; }
    public Vector3 startPosition { get; set; }

    /// <summary>The direction of the flight, of length 1 or 0. Its hits push targets that way.</summary>
    public Vector3 direction { get; set; }

    /// <summary>Everybody who was hit so far. Only some modules fill it.</summary>
    public List<Ref<SceneObject>> alreadyHitTargets { get; set; } = [];

    /// <summary>Set when the flight ends in the middle of a step, so that its module does nothing more in it.</summary>
    public bool isBeingDestroyed { get; set; }

    // Hits at regular intervals.
    public float tickTimer { get; set; }

    /// <summary>Replaces the interval of the module if it is above 0.</summary>
    public float tickIntervalOverride { get; set; } = -1;
    public AttackData? tickAttackDataOverride { get; set; }

    /// <summary>How many hits, or phases, are over.</summary>
    public int tickCount { get; set; }

    // Flights that come back: boomerangs and shadow finishers.
    public bool isBoomerangReturning { get; set; }
    public bool boomerangReturnPending { get; set; }
    public float boomerangReturnDelayTimer { get; set; }
    public bool shadowFinisherBoomerangEnabled { get; set; }
    public bool shadowFinisherFlyToMarkEnabled { get; set; }
    public float shadowFinisherOutboundTime { get; set; }
    public float shadowFinisherReturnTime { get; set; }

    // Chains that jump from enemy to enemy.
    public int maxChainCount { get; set; }
    public int currentChainCount { get; set; }

    /// <summary>Where the current jump began, or a throw.</summary>
    public Vector3 chainStartPos { get; set; }

    /// <summary>Where the current jump ends; null while the chain rests between two jumps.</summary>
    public Vector3? chainNextTargetPos { get; set; }
    public bool chainIsLingering => chainNextTargetPos is null;
    public float chainMoveTimer { get; set; }
    public float chainLingerTimer { get; set; }

    /// <summary>Whom the chain hits first, or the only one whom a spirit hits.</summary>
    public Ref<SceneObject> firstChainTarget { get; set; }

    /// <summary>Nobody is left to jump to, so the chain ends after this rest.</summary>
    public bool pendingDestroyAfterGraceLinger { get; set; }

    // Copied from the stats of the character who threw it.
    public bool forcePierce { get; set; }
    public bool projectileHomingEnabled { get; set; }
    public float projectileHomingStartDelay { get; set; }
    public float projectileHomingDuration { get; set; }
    public float projectileHomingTurnSpeedDegrees { get; set; }
    public float projectileImpactHomingDelay { get; set; }
    public float projectileImpactHomingDuration { get; set; }
    public float projectileImpactHomingTurnSpeedDegrees { get; set; }
    public float projectileHomingSearchRadius { get; set; }
    public float projectileHomingRetargetInterval { get; set; }

    /// <summary>Fractions: 0.05 is 5 % for each cell that it has flown.</summary>
    public float projectileDistanceDamageBonusPerCell { get; set; }
    public float projectileScaleDamageBonus { get; set; }

    // Projectiles that home in on enemies.
    public Ref<SceneObject> projectileHomingTarget { get; set; }
    public float projectileHomingRetargetTimer { get; set; }
    public bool projectileHomingReleasedOnHit { get; set; }

    // Flights that look for targets themselves, or go from cell to cell.

    /// <summary>Seconds since the last search.</summary>
    public float retargetSearchTimer { get; set; }
    public Ref<SceneObject> gridHomingTarget { get; set; }
    public bool gridHomingIsTracking => gridHomingTarget.Now is { IsActive: true };

    /// <summary>The newest cell that it has entered.</summary>
    public Grid? gridHomingCurrentGrid { get; set; }
    public Grid? gridHomingNextGrid { get; set; }

    /// <summary>
    /// Set by those who send out an executor for an effect of their own, to be found again by its module.
    /// </summary>
    public object? behaviorOwner { get; set; }

    /// <summary>Called once, just before the executor despawns.</summary>
    public Action<ModuleExecutor>? onBeforeDespawnWithoutEndEffects { get; set; }

    void ResetFlight()
    {
        _kept = null;
        lifetime = 0;
        isBeingDestroyed = false;
        tickTimer = 0;
        tickIntervalOverride = -1;
        tickAttackDataOverride = null;
        tickCount = 0;
        isBoomerangReturning = false;
        boomerangReturnPending = false;
        boomerangReturnDelayTimer = 0;
        shadowFinisherOutboundTime = 0;
        shadowFinisherReturnTime = 0;
        maxChainCount = 0;
        currentChainCount = 0;
        chainMoveTimer = 0;
        chainLingerTimer = 0;
        alreadyHitTargets.Clear();
        chainNextTargetPos = null;
        firstChainTarget = default;
        chainStartPos = default;
        retargetSearchTimer = 0;
        pendingDestroyAfterGraceLinger = false;
        projectileHomingTarget = default;
        projectileHomingRetargetTimer = 0;
        projectileHomingReleasedOnHit = false;
        gridHomingTarget = default;
        gridHomingCurrentGrid = null;
        gridHomingNextGrid = null;
        behaviorOwner = null;
        onBeforeDespawnWithoutEndEffects = null;
        CopyTuning(null);
    }

    void ApplyProjectileAttributes()
    {
        const float MostScaleBonus = 0.5f;
        if (!IsProjectile || OwnerCharacter?.AttributeSystem.Tuning is not { } tuning)
            return;
        CopyTuning(tuning);
        if (tuning.ProjectileScaleBonus > 0)
            Object.LocalScale *= 1 + MathF.Min(tuning.ProjectileScaleBonus, MostScaleBonus);
    }

    /// <param name="tuning">Null for an attack that is no projectile, or not a character's.</param>
    void CopyTuning(HeroTuning? tuning)
    {
        forcePierce = tuning is { ProjectilePierceEnabled: true } && !_context.AttackData.suppressProjectilePierce;
        projectileHomingEnabled = tuning is { ProjectileAimNearestEnemy: true };
        projectileHomingStartDelay = tuning?.ProjectileHomingStartDelay ?? 0;
        projectileHomingDuration = tuning?.ProjectileHomingDuration ?? 0;
        projectileHomingTurnSpeedDegrees = tuning?.ProjectileHomingTurnSpeedDegrees ?? 0;
        projectileImpactHomingDelay = tuning?.ProjectileImpactHomingDelay ?? 0;
        projectileImpactHomingDuration = tuning?.ProjectileImpactHomingDuration ?? 0;
        projectileImpactHomingTurnSpeedDegrees = tuning?.ProjectileImpactHomingTurnSpeedDegrees ?? 0;
        projectileHomingSearchRadius = tuning?.ProjectileHomingSearchRadius ?? 0;
        projectileHomingRetargetInterval = tuning?.ProjectileHomingRetargetInterval ?? 0;
        projectileDistanceDamageBonusPerCell = tuning?.ProjectileDistanceDamageBonusPerCell ?? 0;
        projectileScaleDamageBonus = tuning?.ProjectileScaleDamageBonus ?? 0;
    }

    void TryDuplicateProjectile()
    {
        const float DelaySeconds = 0.1f,
            AimDistance = 10;
        if (
            !IsProjectile
            || _context.IsDuplicateProjectile
            || _context.AttackData.suppressProjectileDuplicate
            || OwnerSystem is not { Owner.AttributeSystem.Tuning.ProjectileDuplicateChance: > 0 and var chance } system
            || Game.Of<IChance>().NextDouble() >= chance
        )
            return;
        system.GenerateDuplicateProjectileAfterDelay(
            _context.AttackData,
            _context.OriginalGridEntity,
            new([Position + direction * AimDistance]),
            DelaySeconds,
            Position
        );
    }
}
