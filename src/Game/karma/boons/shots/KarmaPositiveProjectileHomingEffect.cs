public sealed class KarmaPositiveProjectileHomingEffect : KarmaPositiveTuningEffect
{
    /// <summary>Seconds, degrees a second, and cells.</summary>
    public float homingStartDelay,
        homingDuration = 1,
        homingTurnSpeedDegrees = 360,
        impactHomingDelay = 0.3f,
        impactHomingDuration = 0.3f,
        impactHomingTurnSpeedDegrees = 540,
        homingSearchRadius = 5,
        homingRetargetInterval = 0.15f;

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

    public override object[] GetDescriptionArguments() => [];
}
