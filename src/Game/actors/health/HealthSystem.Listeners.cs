using Engine;

/// <summary>
/// How listeners are asked and told. Each one gets its own copy of the hit, so it can't change it for the others.
/// </summary>
public partial class HealthSystem
{
    /// <summary>The first yes drops the hit, and the others aren't asked.</summary>
    protected bool IsRefused(DamageInfo info)
    {
        foreach (Func<DamageInfo, bool> refuses in Delegate.EnumerateInvocationList(OnBeforeDamageTaken))
            if (refuses(info))
                return true;
        return false;
    }

    /// <summary>All are asked, since each may have something to do.</summary>
    protected bool IsSavedFrom(DamageInfo fatal)
    {
        bool isSaved = false;
        foreach (Func<DamageInfo, bool> saves in Delegate.EnumerateInvocationList(OnFatalDamage))
            isSaved |= saves(fatal);
        return isSaved;
    }

    // Several listeners are each given the same amount, and the last answer counts.
    protected int ShieldLossFor(int absorbed) => OnShieldTakingDamage?.Invoke(absorbed) ?? absorbed;

    protected int HealingFor(int amount) => OnHealing?.Invoke(amount) ?? amount;

    protected int ShieldGainFor(int amount) => OnShieldRestoring?.Invoke(amount) ?? amount;

    protected void TellHealth(int current, int previous) => OnHealthChanged?.Invoke(current, previous, MaxHp);

    protected void TellRaidBossHealth(long current, long previous) =>
        OnExtendedBossHealthChanged?.Invoke(current, previous, MaxHp64);

    protected void TellShield() => OnShieldChanged?.Invoke(CurrentShield);

    protected void TellIncoming(DamageInfo info) => OnIncomingDamagePreShield?.Invoke(info);

    protected void TellDied() => OnDied?.Invoke();

    protected void TellDamaged(DamageInfo info)
    {
        OnDamaged?.Invoke(info);
        Game.Own<AllHits>().Applied?.Invoke(this, info);
    }
}
