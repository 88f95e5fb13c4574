/// <summary>
/// The health of raid bosses, which is too large for an int. <see cref="CurrentHp"/> follows it as far as it can count.
/// </summary>
public partial class HealthSystem
{
    BorderBlockadeBossHealth? _raidPool;
    Func<long> _getRaidMaximum = null!; // Set together with the pool.

    /// <summary>The health now, before and at most.</summary>
    public event Action<long, long, long>? OnExtendedBossHealthChanged;

    public bool UsesExtendedBossHealth => _raidPool is not null;

    /// <summary>
    /// Exact for every character, also for raid bosses. Compare these to find out whether a hit has changed anything.
    /// </summary>
    public long CurrentHp64 => _raidPool?.Current ?? CurrentHp;
    public long MaxHp64 => _raidPool?.Maximum ?? MaxHp;

    public void SetCurrentHealth64(long hp, int shield)
    {
        if (_raidPool is null)
        {
            SetCurrentHealth(hp, shield);
            return;
        }
        _raidPool.Set(hp);
        CurrentShield = Math.Max(0, shield);
        PublishExtendedHealth();
        TellShield();
        if (_raidPool.Current < 1)
            Die();
    }

    public void RefreshExtendedBossMaximum(bool preserveRatio)
    {
        if (_raidPool is null)
            return;
        long maximum = _getRaidMaximum();
        if (maximum == _raidPool.Maximum)
            return;
        _raidPool.Resize(maximum, preserveRatio);
        PublishExtendedHealth();
    }

    /// <summary>How many points that part of the maximum is, and at least 1.</summary>
    /// <param name="ceil">Rounds up, otherwise to the nearest.</param>
    public int GetExtendedBossHitAmount(double percent, bool ceil)
    {
        if (!(percent > 0))
            return 0;
        double amount = MaxHp64 * percent;
        return (int)Math.Clamp(ceil ? Math.Ceiling(amount) : Math.Round(amount), 1, int.MaxValue);
    }

    void InitializeExtendedBossHealth(Func<long>? getMaximum)
    {
        _raidPool = null;
        if (getMaximum is null)
            return;
        _getRaidMaximum = getMaximum;
        _raidPool = new(getMaximum());
    }

    void PublishExtendedHealth(long? previous = null)
    {
        if (_raidPool is null)
            return;
        CurrentHp = Shortened(_raidPool.Current);
        OnExtendedBossHealthChanged?.Invoke(_raidPool.Current, previous ?? _raidPool.Current, MaxHp64);
    }

    int ApplyExtendedBossDamage(BorderBlockadeBossHealth pool, int amount)
    {
        long before = pool.Current;
        int taken = (int)pool.Damage(amount);
        if (taken > 0)
            PublishExtendedHealth(before);
        return taken;
    }

    void HealExtendedBoss(int amount)
    {
        if (_raidPool is not { Current: > 0 and var before })
            return;
        _raidPool.Heal(amount);
        PublishExtendedHealth(before);
    }

    void SetExtendedBossLethal()
    {
        _raidPool?.Set(0);
        PublishExtendedHealth();
    }

    static int Shortened(long hp) => (int)Math.Min(int.MaxValue, hp);
}
