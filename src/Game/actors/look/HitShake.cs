using Engine;

/// <summary>Shakes the camera when its owner is hurt.</summary>
public sealed class HitShake : Component
{
    /// <summary>How long, and how far in cells.</summary>
    public required float seconds,
        cells;

    HealthSystem? _health;

    protected override void Enabled()
    {
        _health = Object.Get<HealthSystem>();
        if (_health is not null)
            _health.OnDamaged += Shake;
    }

    protected override void Disabled()
    {
        if (_health is not null)
            _health.OnDamaged -= Shake;
    }

    void Shake(DamageInfo hit) => GameManager.MainCameraFollow?.ShakeCamera(seconds, cells);
}
