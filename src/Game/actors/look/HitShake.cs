using Engine;

/// <summary>Shakes the camera when its owner is hurt.</summary>
public sealed class HitShake : Component
{
    /// <summary>How long, and how far in cells.</summary>
    public required float seconds,
        cells;

    HealthSystem Health => field ??= Object.Need<HealthSystem>();

    protected override void Enabled() => Health.OnDamaged += Shake;

    protected override void Disabled() => Health.OnDamaged -= Shake;

    void Shake(DamageInfo hit) => GameManager.MainCameraFollow?.ShakeCamera(seconds, cells);
}
