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

    protected override void Tune(AttributeSystem stats, int sign)
    {
        bool isOn = sign > 0;
        stats.ProjectileAimNearestEnemy = isOn;
        stats.ProjectileHomingStartDelay = isOn ? homingStartDelay : 0;
        stats.ProjectileHomingDuration = isOn ? homingDuration : 0;
        stats.ProjectileHomingTurnSpeedDegrees = isOn ? homingTurnSpeedDegrees : 0;
        stats.ProjectileImpactHomingDelay = isOn ? impactHomingDelay : 0;
        stats.ProjectileImpactHomingDuration = isOn ? impactHomingDuration : 0;
        stats.ProjectileImpactHomingTurnSpeedDegrees = isOn ? impactHomingTurnSpeedDegrees : 0;
        stats.ProjectileHomingSearchRadius = isOn ? homingSearchRadius : 0;
        stats.ProjectileHomingRetargetInterval = isOn ? homingRetargetInterval : 0;
    }
}
