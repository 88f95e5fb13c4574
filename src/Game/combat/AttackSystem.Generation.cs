/*
 * Turns each use of an attack into hits or travelling executors. Use opens a hit wave, gathers the
 * one-time modifiers, runs the start effects and finds the targets, then hands each living target
 * or bare position to Land, which opens an area at once or, if the attack has a behavior module,
 * sends out an executor through Prepare and SendOut. Duplicates come here after a delay and either
 * repeat Use or go straight to SendOut. The wave field is shared with OnTargetHit, which falls
 * back on it for hits that name no wave, so it is set only while Use runs.
 */
using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Turns one use of an attack into areas that hit at once, or into executors that carry it through the world.
/// </summary>
public partial class AttackSystem
{
    /// <summary>
    /// The wave of the use that is being generated, if any. Hits that name no wave meanwhile belong to it.
    /// </summary>
    int _activeHitWaveSerial = AttackInstance.NoHitWave;

    public event Action<AttackInstance, ModuleExecutor>? OnModuleSpawned;

    public void GenerateAttack(
        AttackData? attackData,
        GridEntity? originalGridEntity = null,
        AttackModifier? oneTimeModifier = null,
        TargetingResult? targetingResult = null,
        Vector3? visualPositionOverride = null
    ) =>
        Use(
            attackData,
            originalGridEntity,
            oneTimeModifier,
            targetingResult,
            visualPositionOverride,
            isDuplicate: false
        );

    public void GenerateDuplicateProjectileAfterDelay(
        AttackData attackData,
        GridEntity? originalGridEntity,
        TargetingResult? targetingResult,
        float delaySeconds,
        Vector3? spawnPositionOverride = null
    )
    {
        // The copy goes to the targets it is given and never searches for its own, so without a
        // result nothing is scheduled.
        if (IsActive && targetingResult is not null)
            Run(Co_Duplicate(attackData, originalGridEntity, targetingResult, delaySeconds, spawnPositionOverride));
    }

    /// <summary>Sends out an executor that carries the attack.</summary>
    public void CreateModuleExecutor(
        AttackData attackData,
        GridEntity? originalGridEntity,
        SceneObject? targetTransform,
        Vector3 targetPosition,
        Vector3? spawnPositionOverride = null,
        IReadOnlyList<AttackModifier>? oneTimeModifiers = null
    ) =>
        SendOut(
            Prepare(
                attackData,
                originalGridEntity,
                targetTransform,
                targetPosition,
                spawnPositionOverride,
                oneTimeModifiers
            )
        );

    /// <summary>What <see cref="SendOut"/> needs. Callers set the rarer options of the context themselves.</summary>
    /// <param name="from">Where the executor starts; by default where the attack does.</param>
    public AttackExecutionContext Prepare(
        AttackData attack,
        GridEntity? source,
        SceneObject? target,
        Vector3 place,
        Vector3? from = null,
        IReadOnlyList<AttackModifier>? oneTimeModifiers = null
    ) => new(this, attack, InstanceFor(attack), source, from ?? OriginOf(source), target, place, oneTimeModifiers);

    public void SendOut(AttackExecutionContext shot)
    {
        if (attackModuler is null)
            return;
        Vector3 from = shot.SpawnPosition;
        SceneObject? telegraph = SpawnTelegraph(shot.AttackData, from);
        ModuleExecutor executor = Pool.Get(attackModuler, new(from.X, from.Y)).Need<ModuleExecutor>();
        executor.Initialize(shot, telegraph);
        // Raised last, so listeners receive an executor that is already initialized. It happens
        // within the call, which Watch relies on.
        OnModuleSpawned?.Invoke(shot.AttackInstance, executor);
    }

    /// <summary>
    /// Calls <paramref name="begin"/> and tells <paramref name="sent"/> of each executor that carries this attack
    /// meanwhile.
    /// </summary>
    public void Watch(AttackData attack, Action begin, Action<ModuleExecutor> sent)
    {
        // Listens only while begin runs: an executor sent later, say by a routine that begin
        // starts, goes unreported. The finally block keeps a begin that throws from leaving the
        // listener behind.
        OnModuleSpawned += Hear;
        try
        {
            begin();
        }
        finally
        {
            OnModuleSpawned -= Hear;
        }

        void Hear(AttackInstance instance, ModuleExecutor carrier)
        {
            // Compares the data and not the instance, since an unregistered attack gets a new
            // instance for each shot.
            if (instance.Data == attack)
                sent(carrier);
        }
    }

    void Use(
        AttackData? data,
        GridEntity? source,
        AttackModifier? oneTimeModifier,
        TargetingResult? targets,
        Vector3? visualPlace,
        bool isDuplicate
    )
    {
        // Leaves before a wave is opened or a one-time modifier is consumed, so a refused use
        // costs nothing.
        if (data is null || Owner is not { IsAlive: true } owner)
            return;
        AttackInstance instance = InstanceFor(data);
        // Uses can nest, as when an effect triggers another attack. If wave 4 is active and the
        // inner use opens wave 7, hits without a wave count for 7 until the inner use ends, then
        // for 4 again.
        int outer = _activeHitWaveSerial,
            serial = instance.BeginHitWave();
        _activeHitWaveSerial = serial;
        try
        {
            // Consumed once and shared by all targets of this use. They are spent even if the
            // targeting then finds nothing.
            List<AttackModifier>? oneTime = Join(
                oneTimeModifier is null ? null : [oneTimeModifier],
                instance.ConsumeOneTimeModifiers()
            );
            RunStartEffects(data, owner);
            var aim = new TargetingContext(
                owner.Object,
                (source ?? owner).Object,
                owner.GetAttackOriginWorldPosition(),
                isPoint: true
            );
            if ((targets ?? data.targetingModule?.FindTargets(aim)) is not { } found)
                return;
            bool isShownElsewhere = ShowAtVisualTargets(data, aim);
            // Holds what all hits of this use have in common. Each target gets a copy with its own
            // place, and Land adds the direction.
            var area = new HitArea(data, default, default, serial)
            {
                OneTimeModifiers = oneTime,
                IsSeen = !isShownElsewhere,
                VisualAngle = AttackEffectAngle(data),
                VisualPlace = visualPlace,
                Angle = data.colliderData.AngleFor(owner.Direction),
            };
            // Life is checked at each target's turn, because an earlier hit in this loop may have
            // killed it. A missing list gives a null count, which ends the loop at once.
            for (int i = 0; i < found.Targets?.Count; i++)
                if (found.Targets[i] is { IsAlive: true } target)
                    Land(area with { Place = PlaceOf(target.Object) }, source, target.Object, isDuplicate);
            for (int i = 0; i < found.Positions?.Count; i++)
                Land(area with { Place = found.Positions[i] }, source, null, isDuplicate);
        }
        finally
        {
            _activeHitWaveSerial = outer;
        }
    }

    /// <summary>Attacks one target: with an area that hits at once, or with an executor that sets out for it.</summary>
    void Land(HitArea area, GridEntity? source, SceneObject? target, bool isDuplicate)
    {
        AttackData data = area.Data;
        if (data.behaviorModule is not null)
        {
            // The executor carries the serial itself, since it can still hit after Use has put the
            // field back.
            SendOut(
                Prepare(data, source, target, area.Place, oneTimeModifiers: area.OneTimeModifiers) with
                {
                    IsDuplicateProjectile = isDuplicate,
                    HitWaveSerial = area.HitWaveSerial,
                }
            );
            return;
        }
        Vector3 place = area.Place,
            direction = WayTo(place);
        Open(area with { Direction = direction });
        // Runs once for each place hit, so three targets mean three runs. Attacks carried by an
        // executor have returned above.
        foreach (EffectInfo effect in data.onEndEffects)
            RunEffect(effect, target, place, direction);
    }

    /// <summary>Sends a copy of a projectile after it, a moment later.</summary>
    IEnumerator Co_Duplicate(
        AttackData data,
        GridEntity? source,
        TargetingResult targets,
        float delaySeconds,
        Vector3? spawnPlace
    )
    {
        Ref<GridEntity> meant = source;
        yield return Wait.Seconds(delaySeconds);
        // Repeating the use opens a new wave, runs the start effects again and needs a living
        // owner. The copies below skip all that and start from the given place.
        if (spawnPlace is null || data.behaviorModule is null)
        {
            Use(data, meant.Now, null, targets, null, isDuplicate: true);
            yield break;
        }
        // Judged after the wait: the dead are skipped, and a target that moved from X 2 to X 5
        // meanwhile is aimed at 5.
        for (int i = 0; i < targets.Targets?.Count; i++)
            if (targets.Targets[i] is { IsAlive: true } target)
                SendCopy(target.Object, PlaceOf(target.Object));
        for (int i = 0; i < targets.Positions?.Count; i++)
            SendCopy(null, targets.Positions[i]);

        void SendCopy(SceneObject? target, Vector3 place) =>
            SendOut(Prepare(data, meant.Now, target, place, spawnPlace) with { IsDuplicateProjectile = true });
    }

    /// <summary>
    /// The owner's override wins even over a living source. With no override and nobody alive, the
    /// origin is (0, 0, 0).
    /// </summary>
    Vector3 OriginOf(GridEntity? source) =>
        Owner is { AttackOriginGridOverride: not null } aside ? aside.GetAttackOriginWorldPosition()
        : source is { IsAlive: true } ? PlaceOf(source.Object)
        : Owner is { IsAlive: true } owner ? PlaceOf(owner.Object)
        : default;

    /// <summary>
    /// Keeps the order: [a] and [b, c] give [a, b, c]. If the first is null or empty, the second is
    /// returned itself, not a copy, and may be null.
    /// </summary>
    static List<AttackModifier>? Join(IReadOnlyList<AttackModifier>? first, List<AttackModifier>? then) =>
        first is not { Count: > 0 } ? then
        : then is null ? [.. first]
        : [.. first, .. then];

    static Vector3 PlaceOf(SceneObject thing) => new(thing.Position, 0);
}
