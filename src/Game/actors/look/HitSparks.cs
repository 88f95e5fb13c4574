using System.Numerics;
using Engine;

/// <summary>The sparks that are seen where their owner hits somebody.</summary>
public sealed class HitSparks : Component
{
    public required Template hit,
        criticalHit;

    /// <summary>The size of sparks that matter less than others, as a part of theirs.</summary>
    public float smallPart = 0.5f;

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
        SceneObject sparks = Pool.Get(
            info.IsCritical ? criticalHit : hit,
            target is null ? place : Vector2.Lerp(place, target.Object.Position, TowardTarget)
        );
        sparks.LocalScale = new(target is { Faction: Faction.Enemy } && Player.IsSmall(info) ? smallPart : 1);
    }
}
