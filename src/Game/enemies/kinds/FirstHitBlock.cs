using Audio.SFX;
using Engine;

/// <summary>The first hit of each life does nothing to it.</summary>
public sealed class FirstHitBlock : Component
{
    HealthSystem? _health;

    public bool HasBlocked { get; private set; }
    public event Action? Blocked;

    protected override void Enabled()
    {
        HasBlocked = false;
        _health = Object.Get<HealthSystem>();
        if (_health is not null)
            _health.OnBeforeDamageTaken += Block;
    }

    protected override void Disabled()
    {
        if (_health is not null)
            _health.OnBeforeDamageTaken -= Block;
    }

    bool Block(DamageInfo hit)
    {
        if (HasBlocked || _health is not { CurrentHp: >= 1 })
            return false;
        HasBlocked = true;
        ObjectPoolManager.Instance.Get<Effect>(
            (int)PlayerEffectType.PerfectGuard,
            Object.Position,
            category: EffectCategory.Player
        );
        Sfx.PlayAt(SfxId.Player_Defense, Object.Position);
        Blocked?.Invoke();
        return true;
    }
}
