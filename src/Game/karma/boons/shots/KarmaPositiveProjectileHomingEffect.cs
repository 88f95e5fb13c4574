/// <summary>Lets the hero's projectiles turn towards enemies, also after they have hit one.</summary>
public sealed class KarmaPositiveProjectileHomingEffect : KarmaPositiveTuningEffect
{
    /// <summary>Times are in seconds, turns in degrees a second, and the radius is in cells.</summary>
    public required float homingStartDelay,
        homingDuration,
        homingTurnSpeedDegrees,
        impactHomingDelay,
        impactHomingDuration,
        impactHomingTurnSpeedDegrees,
        homingSearchRadius,
        homingRetargetInterval;

    protected override BlessSourceTag Strengthens => BlessSourceTag.Bullet;

    protected override void Tune(HeroTuning tuning)
    {
        tuning.ProjectileAimNearestEnemy = true;
        tuning.ProjectileHomingStartDelay = homingStartDelay;
        tuning.ProjectileHomingDuration = homingDuration;
        tuning.ProjectileHomingTurnSpeedDegrees = homingTurnSpeedDegrees;
        tuning.ProjectileImpactHomingDelay = impactHomingDelay;
        tuning.ProjectileImpactHomingDuration = impactHomingDuration;
        tuning.ProjectileImpactHomingTurnSpeedDegrees = impactHomingTurnSpeedDegrees;
        tuning.ProjectileHomingSearchRadius = homingSearchRadius;
        tuning.ProjectileHomingRetargetInterval = homingRetargetInterval;
    }
}
