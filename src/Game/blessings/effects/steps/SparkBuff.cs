/*
 * Counts the hero's steps in one direction and launches an attack once the run is long enough.
 * Each arrival goes to Count, which hands Fire to FireOnStep and starts over. Hits of that attack
 * come back through MaybeShock, which adds the shock condition and plays one sound for each
 * launch.
 */
using System.Numerics;
using Audio.SFX;

public sealed class SparkBuff : BlessBuff
{
    public required AttackData attackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveSparkEffect(player, instance, attackData);
}

/// <summary>After the hero has run straight ahead for some cells, lightning runs the same way.</summary>
public sealed class ActiveSparkEffect(Player player, BlessInstance instance, AttackData attackData)
    : BlessingEffect(player, instance)
{
    /// <summary>How far behind the hero the lightning starts, in cells.</summary>
    const float Behind = 3;

    Vector2Int _trackedDirection;
    int _straightMoves,
        _straightTilesRequired;
    bool _hasSounded;

    protected override void Begin()
    {
        // Registered before any step can make Fire generate it.
        Hero.AttackSystem.RegisterAttack(AttackType.Event, attackData);
        OnHit(MaybeShock);
        OnArrival(Count);
    }

    protected override void RecalculateStats() => _straightTilesRequired = CountOf(BlessTag.Scale);

    void Count(Grid reached)
    {
        if (Hero.PrevGrid is not { } left)
            return;
        Vector2Int step = reached.pos - left.pos;
        // Only a step to one of the four neighbouring cells keeps a run going. A diagonal step has
        // a sum of 2 and a dash over three cells a sum of 3, and both end it.
        if (Math.Abs(step.x) + Math.Abs(step.y) != 1)
        {
            Forget();
            return;
        }
        // A turn sets the count to 1, not 0, since the turning step is already the first of the
        // new run. With 3 required, up, right, right, right fires on the last step.
        _straightMoves = step == _trackedDirection ? _straightMoves + 1 : 1;
        _trackedDirection = step;
        if (_straightMoves < _straightTilesRequired)
            return;
        FireOnStep(Fire);
        // The next bolt needs a full run again, even if the hero keeps going the same way.
        Forget();
    }

    void Forget() => (_trackedDirection, _straightMoves) = (default, 0);

    void Fire()
    {
        _hasSounded = false;
        Hero.AttackSystem.GenerateAttack(
            attackData,
            Hero,
            visualPositionOverride: new Vector3(CellPlace, 0) - Behind * Facing
        );
        FlashIcon();
    }

    void MaybeShock(IDamageable? target, DamageInfo hit)
    {
        // Hits of all kinds arrive here, so those of other attacks are dropped first.
        if (
            hit.AttackData != attackData
            || target is not { Faction: Faction.Enemy, IsHittable: true }
            || EnemyOf(target)?.ConditionHandler is not { } conditions
        )
            return;
        conditions.AddEffect(StatusType.Shock, Instance.GetGradeForTag(BlessTag.Time), Hero, this);
        if (!_hasSounded)
            Sfx.PlayAt(SfxId.Blessing_Thunderbolt, CellPlace);
        _hasSounded = true;
    }
}
