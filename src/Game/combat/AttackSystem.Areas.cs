/*
 * Turns a request for an attack area into a collider that can hit. The public methods pack their
 * arguments into a HitArea, which Open gives a collider from the pool and, if needed, a direction.
 * Arm then initializes the collider at once, or ArmLater has it done after the attack's delay. Arm
 * may also start Co_Repeat, which sends copies of the same area through Open again.
 */
using System.Collections;
using System.Numerics;
using Engine;

/// <summary>The areas in which attacks hit.</summary>
public partial class AttackSystem
{
    public const float AreaAttackRepeatDelaySeconds = 0.15f;

    /// <summary>The square of a length in cells: a shorter vector has no usable direction.</summary>
    const float TooShort = 0.0001f;

    /// <summary>Opens one area. It belongs to the use of an attack that is being generated, if there is one.</summary>
    public void GenerateAttackTrigger(
        AttackData attackData,
        Vector3 targetPosition,
        Vector3 incomingDirection,
        bool spawnVisual = true,
        IReadOnlyList<AttackModifier>? oneTimeModifiers = null
    ) =>
        GenerateModuleAttackTrigger(
            attackData,
            targetPosition,
            incomingDirection,
            _activeHitWaveSerial,
            oneTimeModifiers,
            spawnVisual
        );

    /// <summary>
    /// Takes the serial of the hit wave from the caller, where the other public methods use the
    /// active one. Only the picture gets an angle here.
    /// </summary>
    public void GenerateModuleAttackTrigger(
        AttackData attackData,
        Vector3 targetPosition,
        Vector3 incomingDirection,
        int hitWaveSerial,
        IReadOnlyList<AttackModifier>? oneTimeModifiers = null,
        bool spawnVisual = true
    ) =>
        Open(
            new(attackData, targetPosition, incomingDirection, hitWaveSerial)
            {
                VisualAngle = AttackEffectAngle(attackData),
                OneTimeModifiers = oneTimeModifiers,
                IsSeen = spawnVisual,
            }
        );

    /// <summary>An area that faces one of the four directions.</summary>
    public void GenerateCardinalAreaAttackTrigger(
        AttackData attackData,
        Vector3 centerPosition,
        Vector2 cardinalDirection,
        IReadOnlyList<AttackModifier>? oneTimeModifiers = null,
        Vector3? visualPositionOverride = null,
        IDamageable? excludeFromHit = null,
        float? visualZRotationOverride = null
    )
    {
        // The limit is a squared length, so directions shorter than 0.01 cells open nothing.
        // Normalizing a zero vector would give NaN.
        if (cardinalDirection.LengthSquared() < TooShort)
            return;
        Vector2 way = Vector2.Normalize(cardinalDirection);
        // Collider and picture are set apart: the overrides turn or move only what is seen, while
        // hits stay around centerPosition.
        Open(
            new(attackData, centerPosition, new(way, 0), _activeHitWaveSerial)
            {
                Angle = BlessingCardinalDirection.GetZRotationForCardinal(way),
                VisualAngle = visualZRotationOverride ?? AttackEffectAngle(attackData),
                VisualPlace = visualPositionOverride,
                IsSeen = true,
                OneTimeModifiers = oneTimeModifiers,
                Excluded = excludeFromHit,
            }
        );
    }

    void Open(HitArea area)
    {
        // The missing collider stops every owner, but the check for a floor only stops enemies.
        if (attackCollider is null || Owner is Enemy && IsBeyondWalls(area))
            return;
        SceneObject thing = Pool.Get(attackCollider, new(area.Place.X, area.Place.Y), area.Angle);
        AttackCollider collider = thing.Need<AttackCollider>();
        // Fixed before any delay, so an owner who moves during the wait doesn't change the
        // direction. Repeats inherit it as well.
        if (area.Direction.LengthSquared() < TooShort)
            area = area with { Direction = WayTo(area.Place) };
        // A repeat has already waited in Co_Repeat and must not wait for the attack's own delay
        // again.
        float delay = area.IsRepeat ? 0 : area.Data.colliderData.SecondsToHit;
        if (delay > 0)
            ArmLater(collider, area, delay);
        else
            Arm(collider, area);
    }

    /// <summary>
    /// Until the delay ends the collider is out of the pool but not initialized. A pooled object
    /// may still have a DelayedActivation from earlier use, so that one is set up again instead of
    /// adding a second.
    /// </summary>
    void ArmLater(AttackCollider collider, HitArea area, float delay)
    {
        if (area.IsSeen)
            SpawnTelegraph(area.Data, area.VisualPlace ?? area.Place)?.Get<DangerArea>()?.Last(delay);
        (collider.Object.Get<DelayedActivation>() ?? collider.Object.Add<DelayedActivation>()).Setup(delay, () =>
        {
            // Asked when the delay ends, since the owner may be beaten in the meantime. The
            // collider must then be despawned here, because Arm never gets it.
            if (IsBeaten)
                collider.Despawn();
            else
                Arm(collider, area);
        });
    }

    void Arm(AttackCollider collider, HitArea area)
    {
        collider.Initialize(
            this,
            area.Data,
            area.Direction,
            area.Place,
            area.OneTimeModifiers,
            area.HitWaveSerial,
            area.Excluded
        );
        if (area.IsSeen)
            ShowLanding(area.Data, area.VisualPlace ?? area.Place, area.VisualAngle);
        // IsRepeat keeps a repeat from starting repeats of its own, which would never end. With a
        // count of 2 and no initial delay, areas are armed at about 0, 0.15 and 0.3 seconds.
        if (
            !area.IsRepeat
            && IsActive
            && area.Data.synergyTags.HasFlag(AttackSynergyTag.Area)
            && Owner?.AttributeSystem is { Tuning.AreaAttackExtraRepeatCount: > 0 and var times }
        )
            Run(Co_Repeat(area with { IsRepeat = true }, times));
    }

    IEnumerator Co_Repeat(HitArea area, int times)
    {
        for (; times > 0; times--)
        {
            yield return Wait.Seconds(AreaAttackRepeatDelaySeconds);
            // Each repeat begins a hit wave of its own instead of sharing the serial of the first
            // area.
            Open(area with { HitWaveSerial = InstanceFor(area.Data).BeginHitWave() });
        }
    }

    /// <summary>An area of a single cell without a floor can hit nobody, so enemies don't open it.</summary>
    static bool IsBeyondWalls(HitArea area) =>
        area.Data.colliderData.colliderRange <= 1 && GridRepository.Instance.CellAt(area.Place) is { GridTile: null };

    /// <summary>The direction from the owner to that place; to the right if the owner stands on it.</summary>
    Vector3 WayTo(Vector3 place)
    {
        // Without a living owner the way is measured from the origin: a place at (3, 4, 0) then
        // gives (0.6, 0.8, 0).
        Vector3 way = place - (Owner is { IsAlive: true } owner ? PlaceOf(owner.Object) : default);
        return way.LengthSquared() > TooShort ? Vector3.Normalize(way) : Vector3.UnitX;
    }
}
