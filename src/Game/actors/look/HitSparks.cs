using Engine;

/// <summary>What is seen where its owner hits somebody.</summary>
public sealed class HitSparks : Component
{
    public required Template hit, criticalHit;

    AttackSystem? _attacks;

    protected override void Enabled()
    {
        _attacks = Object.Get<AttackSystem>();
        if (_attacks is not null) _attacks.onAttackHit += Show;
    }

    protected override void Disabled()
    {
        if (_attacks is not null) _attacks.onAttackHit -= Show;
    }

    void Show(IDamageable? target, DamageInfo info) => Pool.Get(info.IsCritical ? criticalHit : hit, new(info.HitPoint.X, info.HitPoint.Y));
}
