using System.Numerics;
using Engine;

/// <summary>The sparks that are seen where their owner hits somebody.</summary>
public sealed class HitSparks : Component
{
    public required Template hit,
        criticalHit;

    /// <summary>Replaces both where they would cover whoever is about to strike; null for nothing.</summary>
    public Template? small;

    AttackSystem Attacks => field ??= Object.Need<AttackSystem>();

    protected override void Enabled() => Attacks.onAttackHit += Show;

    protected override void Disabled() => Attacks.onAttackHit -= Show;

    void Show(IDamageable? target, DamageInfo info)
    {
        // A wide blow may hit a target beside the attacker, and then the hit point lies in the attacker's own face.
        const float TowardTarget = 0.6f;
        // A blocked hit is shown by the target itself.
        if (target?.Object.Get<HealthSystem>() is not null && info is { DamageToHealth: 0, DamageToShield: 0 })
            return;
        var place = new Vector2(info.HitPoint.X, info.HitPoint.Y);
        Template sparks =
            small is not null && AreInTheWay(target) ? small
            : info.IsCritical ? criticalHit
            : hit;
        Pool.Get(sparks, target is null ? place : Vector2.Lerp(place, target.Object.Position, TowardTarget));
    }

    /// <summary>In a crowd, or over the face of a foe right behind the hero, of whom he hides the rest.</summary>
    static bool AreInTheWay(IDamageable? target) =>
        GameManager.Instance.ActivePlayer is { ThisGrid: { } cell } hero
        && (
            hero.Crowding > 0
            || target?.Object.Get<Enemy>() is { data.gridSize: { x: 1, y: 1 }, ThisGrid: { } behind }
                && behind.pos == cell.pos + new Vector2Int(0, 1)
        );
}
