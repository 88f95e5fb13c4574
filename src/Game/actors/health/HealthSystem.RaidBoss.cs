/// <summary>The long health of raid bosses.</summary>
public partial class HealthSystem
{
    /// <summary>The health now, before and at most.</summary>
    public event Action<long, long, long>? OnExtendedBossHealthChanged;

    public bool UsesExtendedBossHealth => false;
    public long CurrentHp64 => CurrentHp;
    public long MaxHp64 => MaxHp;

    public void SetCurrentHealth64(long hp, int shield) { }
    public void RefreshExtendedBossMaximum(bool preserveRatio) { }

    /// <param name="ceil">Rounds up, otherwise to the nearest.</param>
    public int GetExtendedBossHitAmount(double percent, bool ceil) => 0;
}
