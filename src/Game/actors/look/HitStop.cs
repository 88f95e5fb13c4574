using System.Collections;
using Engine;

/// <summary>Time all but stands still for a moment when its owner's own blow lands, and when one hurts it or is blocked. That gives them their weight.</summary>
public sealed class HitStop : Component
{
    /// <summary>Not 0, which would be a pause and take the player's presses away.</summary>
    const float Slowness = 0.05f;

    /// <summary>Real seconds from one to the next, or a crowd would slow down the whole fight.</summary>
    const float RestSeconds = 0.25f;

    /// <summary>In real seconds. Heavy ones are skills and critical hits.</summary>
    public float blowSeconds = 0.04f, heavyBlowSeconds = 0.08f, hurtSeconds = 0.07f;

    AttackSystem? _attacks;
    HealthSystem? _health;
    double _nextAt = double.NegativeInfinity;

    protected override void Enabled()
    {
        (_attacks, _health) = (Object.Get<AttackSystem>(), Object.Get<HealthSystem>());
        if (_attacks is not null) _attacks.onAttackHit += Strike;
        if (_health is null) return;
        _health.OnDamaged += Suffer;
        _health.OnBlocked += Suffer;
    }

    protected override void Disabled()
    {
        if (_attacks is not null) _attacks.onAttackHit -= Strike;
        if (_health is null) return;
        _health.OnDamaged -= Suffer;
        _health.OnBlocked -= Suffer;
    }

    void Strike(IDamageable? target, DamageInfo hit)
    {
        if (hit.IsPlayerSkillAttack || hit.IsPlayerNormalAttack) Stop(hit.IsCritical || hit.IsPlayerSkillAttack ? heavyBlowSeconds : blowSeconds);
    }

    void Suffer(DamageInfo hit)
    {
        if (hit.IsBlow) Stop(hurtSeconds);
    }

    void Stop(float seconds)
    {
        if (!Clock.IsRealOver(_nextAt)) return;
        _nextAt = Clock.RealTime + RestSeconds;
        Run(Co_Stop(seconds));
    }

    IEnumerator Co_Stop(float seconds)
    {
        Clock.Slow(this, Slowness);
        try { yield return Wait.RealSeconds(seconds); }
        finally { Clock.Release(this); }
    }
}
