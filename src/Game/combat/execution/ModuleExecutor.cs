using System.Numerics;
using Engine;

/// <summary>
/// Carries the moving or lingering part of an attack through the world. The behaviour module of the attack steers it;
/// what it keeps of a flight, how it hits and how it looks have files of their own.
/// </summary>
public partial class ModuleExecutor : Component
{
    AttackExecutionContext _context;
    BaseBehaviorModule? _module;
    Action? _onShadowFinisherArrival;
    bool _despawnScheduled = true;

    /// <summary>An executor goes back to the pool.</summary>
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
    /// Null once the attacker is destroyed: what he has thrown flies on, but hits nobody. That of one who has only
    /// fallen still hits.
    /// </summary>
    public AttackSystem? OwnerSystem => _context.OwnerSystem is { IsAlive: true } system ? system : null;

    public Character? OwnerCharacter => OwnerSystem?.Owner;

    /// <summary>Whether it notices whom it touches. Switched on, it also notices those who are there already.</summary>
    public bool IsTouching
    {
        set => Trigger.IsOn = value;
    }

    /// <summary>A search around the executor gathers what it finds here, and so leaves no garbage.</summary>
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

    /// <summary>Sets out. The effect that announced it, if any, is returned by this executor.</summary>
    // Blessings and heroes look at it in their own moments of this order.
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
        shadowFinisherBoomerangEnabled = context.ForceShadowFinisherBoomerang;
        shadowFinisherFlyToMarkEnabled = context.ForceShadowFinisherFlyToMark;
        if (OwnerCharacter is IShadowFinisher finisher)
        {
            shadowFinisherBoomerangEnabled = finisher.ShouldEnableShadowFinisherBoomerang(attack);
            shadowFinisherFlyToMarkEnabled = finisher.ShouldEnableShadowFinisherFlyToMark(attack);
        }
        _onShadowFinisherArrival = context.OnShadowFinisherArrival;
        duration = BlessingTimeHelper.GetScaledDuration(attack.behaviorDuration);
        speed =
            attack.behaviorSpeed
            * (OwnerCharacter is Player ? KarmaManager.Instance.PlayerProjectileSpeedMultiplier : 1);
        _projectileHitWaveSerial = context.HitWaveSerial;

        _module?.Initialize(this, context);
        ApplyProjectileAttributes();
        if (OwnerCharacter is { } owner)
            EventManager.Instance.ProjectileFired(owner, context.AttackInstance, Position, direction);
        TryDuplicateProjectile();
    }

    /// <summary>Does what the attack does at its end, then goes.</summary>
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

    /// <summary>Tells once that it has reached its mark.</summary>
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
        if (_despawnScheduled || GameManager.Instance.InGamePlayPauseCheck())
            return;
        if (_isGrowing)
            Grow();
        if (IsShadowFinisher)
            ShinobiShadowFinisherFlightLogic.Execute(this);
        else
            _module?.Execute(this);
    }

    // Called also when a scene takes back all that flies in it.
    protected override void Disabled()
    {
        _despawnScheduled = true;
        // The module is forgotten first: what it gives back may switch this executor off once more.
        BaseBehaviorModule? ended = _module;
        _module = null;
        ended?.CleanUp(this);
        ReleaseVisuals();
    }

    void Touch(Shape other)
    {
        if (_despawnScheduled)
            return;
        if (_context.AttackData.FliesOver(other.Object))
        {
            SceneObject place = other.Object.GetInParents<HealthSystem>()?.DamageNumberAnchor ?? other.Object;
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

    /// <summary>To the right when the target is where it starts.</summary>
    Vector3 FirstDirection()
    {
        Vector3 way = (_context.TargetTransform is { } target ? new(target.Position, 0) : targetPosition) - Position;
        way.Z = 0;
        return way.LengthSquared() >= 1e-8f ? Vector3.Normalize(way) : new(Angles.WayOf(Object.Angle), 0);
    }

    sealed class AllFlights
    {
        public Action<SceneObject>? Recycled;
    }
}
