using Engine;

/// <summary>
/// A wall that stops projectiles and dashes. It is only broken by the listed attacks, and by the giant himself.
/// </summary>
public sealed class TheGiantIceWall : GridFeature, IStopsProjectiles
{
    public AttackData[] breakableByAttacks = [];
    public required Template breakEffectPrefab;

    public override BreakType FeatureBreakType => BreakType.AttackBreakable;
    public override bool BreaksByDash => false;

    public override DamageTaken TakeDamage(DamageInfo info) =>
        info.AttackData is { } attack && breakableByAttacks.Contains(attack) ? base.TakeDamage(info) : default;

    public override void BreakObstacle()
    {
        if (!isBeingDestroyed && !IsTornDown)
            Pool.Get(breakEffectPrefab, Object.Position);
        base.BreakObstacle();
    }

    public void BreakByGiantAdvance() => BreakObstacle();
}
