using System.Numerics;
using Engine;

/// <summary>
/// Carries the moving or lingering part of an attack through the world. The attack's behaviour module steers it. The
/// other files hold the state of the flight (Flight), how it hits (Hits) and how it looks (Looks).
/// </summary>
public partial class ModuleExecutor : Component
{
    AttackExecutionContext _context;
    BaseBehaviorModule? _module;
    Action? _onShadowFinisherArrival;
    bool _despawnScheduled = true;

    /// <summary>Raised when an executor goes back to the pool.</summary>
    public static event Action<SceneObject>? OnModuleExecutorPoolingRecycle
    {
        add => Game.Own<AllFlights>().Recycled += value;
        remove => Game.Own<AllFlights>().Recycled -= value;
    }

    public ref readonly AttackExecutionContext Context => ref _context;

    public Vector3 Position
    {
        get => new(Object.Position, 0);
        set => Object.Position = new(value.X, value.Y);
    }

    /// <summary>
    /// Null once the attacker is destroyed: his projectiles fly on, but hit nobody. Those of a fallen attacker still
    /// hit, also when the pool has given his body to another one of his kind by then. So this isn't a Ref.
    /// </summary>
    public AttackSystem? OwnerSystem => _context.OwnerSystem is { IsAlive: true } system ? system : null;

    public Character? OwnerCharacter => OwnerSystem?.Owner;

    /// <summary>
    /// Whether it reacts to those whom it touches. Switching it on also counts those who already touch it.
    /// </summary>
    public bool IsTouching
    {
        set => Trigger.IsOn = value;
    }

    /// <summary>Searches around the executor put their results here, so that they allocate nothing.</summary>
    public List<Shape> Near { get; } = [];

    CircleShape Trigger => Object.Need<CircleShape>();

    bool IsShadowFinisher => shadowFinisherBoomerangEnabled || shadowFinisherFlyToMarkEnabled;

    bool IsProjectile => _context.AttackData.synergyTags.HasFlag(AttackSynergyTag.Projectile);

    protected override void Created()
    {
        Game.Contacts.KeepApart(AttackCollider.Layer, AttackCollider.Layer);
        Trigger.layer = AttackCollider.Layer;
        Trigger.ContactBegan += Touch;
        RememberLooks();
    }

    /// <summary>Starts a flight. The executor will return the effect that warned of it, if any, to the pool.</summary>
    // Blessings and heroes hook into this method at several points, so its order must stay.
    public void Initialize(AttackExecutionContext context, SceneObject? spawnedPrepareEffectVisual)
    {
        _despawnScheduled = false;
        Object.IsOn = true;
        IsTouching = true;
        ReleaseVisuals();
        _spawnedVisualObject = spawnedPrepareEffectVisual;
        RestoreLooks();

        _context = context;
        AttackData attack = context.AttackData;
        _module = attack.behaviorModule;
        _persistentAreaAttackData = null;
        Dress(attack.visualData);
        BeginToGrow();

        ResetFlight();
        startPosition = Position = context.SpawnPosition;
        targetTransform = context.TargetTransform;
        targetPosition = context.TargetPosition
            ?? (context.TargetTransform is { } target ? new(target.Position, 0) : Position);
        direction = FirstDirection();
        PrepareShadowFinisher(attack);
        duration = BlessingTimeHelper.GetScaledDuration(attack.behaviorDuration);
        speed =
            attack.behaviorSpeed
            * (OwnerCharacter is Player ? KarmaRuntimeModifiers.Tuning.PlayerProjectileSpeedMultiplier : 1);
        _projectileHitWaveSerial = context.HitWaveSerial;

        _module?.Initialize(this, context);
        ApplyProjectileAttributes();
        if (OwnerCharacter is { } owner)
            EventManager.Instance.ProjectileFired(owner, context.AttackInstance, Position, direction);
        TryDuplicateProjectile();
    }

    /// <summary>Runs the end effects of the attack, then despawns.</summary>
    public void GenerateOnEndEffect()
    {
        foreach (EffectInfo effect in _context.AttackData.onEndEffects)
            effect.effectData.Execute(
                new EffectContext
                {
                    CasterObject = OwnerSystem?.Object,
                    effectPosition = Position,
                    inComingDirection = direction,
                    targetingData = effect.targetingData,
                }
            );
        DespawnWithoutEndEffects();
    }

    public void DespawnWithoutEndEffects()
    {
        if (_despawnScheduled)
            return;
        _despawnScheduled = true;
        Action<ModuleExecutor>? before = onBeforeDespawnWithoutEndEffects;
        onBeforeDespawnWithoutEndEffects = null;
        before?.Invoke(this);
        TryNotifyShadowFinisherArrival(force: true);
        Game.Own<AllFlights>().Recycled?.Invoke(Object);
        VisualData look = _context.AttackData.visualData;
        AttackVisualEffectSpawner.Spawn(
            _context.AttackData,
            Position,
            look.despawnEffectPrefab,
            look.scaleDespawnEffectWithColliderRange
        );
        Pool.Return(Object);
    }

    /// <summary>Announces, once, that the shadow finisher has reached its mark.</summary>
    public void TryNotifyShadowFinisherArrival(bool force)
    {
        const float ShadowFinisherMarkArrivalDistance = 0.5f;
        if (
            _onShadowFinisherArrival is not { } arrived
            || !force && Vector3.Distance(Position, targetPosition) > ShadowFinisherMarkArrivalDistance
        )
            return;
        _onShadowFinisherArrival = null;
        arrived();
    }

    protected override void Update()
    {
        if (GameManager.Instance.InGamePlayPauseCheck())
            return;
        if (IsGrowing)
            Grow();
        if (IsShadowFinisher)
            ShinobiShadowFinisherFlightLogic.Execute(this);
        else
            _module?.Execute(this);
    }

    /// <summary>
    /// Called when the hero has won the room, or leaves it: what its foes have thrown must not come down any more. His
    /// own companions go with him.
    /// </summary>
    public static void TakeBackThoseOfFoes()
    {
        foreach (ModuleExecutor flight in Game.Own<AllFlights>().InTheAir.ToArray())
            if (flight.OwnerCharacter is Enemy)
                Pool.Return(flight.Object);
    }

    protected override void Enabled() => Game.Own<AllFlights>().InTheAir.Add(this);

    // Also called when a scene is left and takes back everything that flies in it.
    protected override void Disabled()
    {
        Game.Own<AllFlights>().InTheAir.Remove(this);
        _despawnScheduled = true;
        // _module is cleared first, since cleaning up may switch this executor off a second time.
        BaseBehaviorModule? ended = _module;
        _module = null;
        ended?.CleanUp(this);
        ReleaseVisuals();
    }

    void Touch(Shape other)
    {
        if (_context.AttackData.FliesOver(other.Object))
        {
            SceneObject place = other.Object.NeedInParents<HealthSystem>().DamageNumberAnchor;
            ObjectPoolManager.Instance.Get<Effect>(
                (int)PlayerEffectType.Miss,
                place.Position,
                category: EffectCategory.Player
            );
        }
        else if (IsShadowFinisher)
            ShinobiShadowFinisherFlightLogic.OnTriggerRequest(this, other);
        else
            _module?.OnTriggerRequest(this, other);
    }

    void PrepareShadowFinisher(AttackData attack)
    {
        var finisher = OwnerCharacter as IShadowFinisher;
        shadowFinisherBoomerangEnabled = finisher?.ShouldEnableShadowFinisherBoomerang(attack)
            ?? _context.ForceShadowFinisherBoomerang;
        shadowFinisherFlyToMarkEnabled = finisher?.ShouldEnableShadowFinisherFlyToMark(attack)
            ?? _context.ForceShadowFinisherFlyToMark;
        _onShadowFinisherArrival = _context.OnShadowFinisherArrival;
    }

    /// <summary>To the target, or to where the executor points if it starts on its target.</summary>
    Vector3 FirstDirection()
    {
        Vector3 way = (_context.TargetTransform is { } target ? new(target.Position, 0) : targetPosition) - Position;
        way.Z = 0;
        return way.LengthSquared() >= 1e-8f ? Vector3.Normalize(way) : new(Angles.WayOf(Object.Angle), 0);
    }

    sealed class AllFlights
    {
        public readonly HashSet<ModuleExecutor> InTheAir = [];
        public Action<SceneObject>? Recycled;
    }
}
