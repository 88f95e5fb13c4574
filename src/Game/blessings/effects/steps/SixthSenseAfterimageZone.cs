/*
 * Shows a tinted copy of the hero's figure on one cell and tells the effect that spawned it when
 * an enemy's attack touches it. Spawn takes the object from the pool and Initialize resets it;
 * Update fades it and gives it back when its time is over. Disabled then cuts the tie to the owner
 * and reports the zone as gone, so each use starts with a new owner.
 */
using Engine;

/// <summary>A black copy of the hero that stays behind, and notices when an enemy attacks it.</summary>
public sealed class SixthSenseAfterimageZone : Component
{
    public const float ZoneLifetime = 0.5f,
        ConsumeFadeDuration = 0.25f;

    public required Color onHitColor;
    public required Figure seen;

    ActiveSixthSenseEffect? _owner;
    Color _from;
    float _seconds;
    double _end;

    Shape Area => Object.Need<Shape>();

    public static SixthSenseAfterimageZone Spawn(
        ActiveSixthSenseEffect owner,
        Player hero,
        Grid cell,
        Template afterimage
    )
    {
        var zone = Pool.Get(afterimage, new(cell.x, cell.y)).Need<SixthSenseAfterimageZone>();
        zone.Initialize(owner, hero);
        return zone;
    }

    public void Despawn() => Pool.Return(Object);

    /// <summary>Stops the copy from being hit any more. It still fades.</summary>
    public void Lock() => Area.IsOn = false;

    protected override void Created() => Area.ContactBegan += Touch;

    protected override void Update()
    {
        // Alpha is the share of the fade still left: 0.125 s before the end of a 0.5 s fade it is
        // 0.25.
        seen.tint = _from.WithAlpha((float)(_end - Clock.Time) / _seconds);
        if (Clock.IsOver(_end))
            Despawn();
    }

    protected override void Disabled()
    {
        // The owner is cleared before it is told, so a later Touch finds null and does nothing.
        // The call removes this zone from the owner's list, so the owner must not loop over that
        // list itself while despawning.
        ActiveSixthSenseEffect? owner = _owner;
        _owner = null;
        Lock();
        owner?.NotifyZoneDespawned(this);
    }

    void Initialize(ActiveSixthSenseEffect owner, Player hero)
    {
        _owner = owner;
        // Disabled has switched the shape off, so a reused zone couldn't be hit without this.
        Area.IsOn = true;
        if (hero.Renderer is Figure body)
        {
            seen.picture = body.picture;
            seen.Pose = body.Pose;
            seen.mirror = body.mirror;
            seen.order = body.order - 1;
            (seen.Object.LocalPosition, seen.Object.LocalScale) = (body.Object.LocalPosition, body.Object.LocalScale);
        }
        // An earlier hit leaves the flash at 1 on the pooled figure.
        seen.flash = 0;
        Fade(new(0, 0, 0), ZoneLifetime);
    }

    void Touch(Shape other)
    {
        if (_owner is not { } owner || AttackerOf(other.Object) is not { Faction: Faction.Enemy })
            return;
        Lock();
        (seen.flash, seen.flashColor) = (1, onHitColor);
        // Replaces the running fade. A copy hit 0.4 s after it appeared ends at 0.65 s, not at 0.5
        // s.
        Fade(onHitColor, ConsumeFadeDuration);
        owner.NotifyZoneHit();
    }

    /// <summary>
    /// Looks for an attack area first, then for a module executor and its owner. Null if neither is
    /// found, and Touch ignores that.
    /// </summary>
    static IAttacker? AttackerOf(SceneObject thing) =>
        thing.GetInParents<AttackCollider>() is { } area
            ? area.Attacker
            : thing.GetInParents<ModuleExecutor>()?.OwnerSystem;

    void Fade(Color from, float seconds)
    {
        _from = from;
        _seconds = seconds;
        _end = Clock.Time + seconds;
        seen.tint = from;
    }
}
