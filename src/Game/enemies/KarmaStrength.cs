/// <summary>
/// Scales an enemy's stats with karma, even if karma changes during its life. The enemy then keeps the fraction of
/// health that it has left.
/// </summary>
sealed class KarmaStrength(Enemy enemy)
{
    float _attackWithout,
        _healthWithout;

    /// <summary>The factors that its stats include now; null before its first life.</summary>
    EnemyFactors? _applied;

    /// <summary>
    /// The exact fraction of health that the enemy has left, and the rounded health for which it holds. Once its health
    /// differs from that, the fraction must be calculated anew.
    /// </summary>
    double _healthPart = 1;
    (int Current, int Most)? _healthThen;

    /// <param name="stats">They must already include the current factors.</param>
    public void Capture(AttributeSystem stats)
    {
        EnemyFactors factors = enemy.KarmaForThis;
        // KarmaManager lets everybody set the factors directly, also to 0.
        _attackWithout = stats.GetBaseStat(StatType.Attack) / Math.Max(EnemyKarma.LeastFactor, factors.Attack);
        _healthWithout = stats.GetBaseStat(StatType.Hp) / Math.Max(EnemyKarma.LeastFactor, factors.Health);
        ScaleSpeeds(stats, factors);
        _applied = factors;
        _healthThen = null;
    }

    public void Refresh()
    {
        HealthSystem health = enemy.HealthSystem;
        if (_applied is not { } applied || health.CurrentHp < 1)
            return;
        EnemyFactors factors = enemy.KarmaForThis;
        if (factors.IsNear(applied))
            return;
        // The fraction is kept over several changes of karma, or rounding would cost a little health each time.
        if (_healthThen != (health.CurrentHp, health.MaxHp))
            _healthPart = health.CurrentHp / (double)health.MaxHp;
        AttributeSystem stats = enemy.AttributeSystem;
        stats.BeginBatchUpdate();
        try
        {
            stats.SetBaseStat(StatType.Attack, _attackWithout * factors.Attack);
            stats.SetBaseStat(StatType.Hp, _healthWithout * factors.Health);
            ScaleSpeeds(stats, factors);
            _applied = factors;
            if (health.UsesExtendedBossHealth)
                health.RefreshExtendedBossMaximum(preserveRatio: true);
            else
            {
                health.SetEnemyKarmaScaledHealth((int)Math.Round(_healthPart * health.MaxHp));
                _healthThen = (health.CurrentHp, health.MaxHp);
            }
        }
        finally
        {
            stats.EndBatchUpdate();
        }
    }

    void ScaleSpeeds(AttributeSystem stats, EnemyFactors factors)
    {
        stats.RemoveAllModifiersFromSource(this, emitDirty: false);
        Scale(StatType.AttackSpeed, factors.AttackSpeed);
        Scale(StatType.MoveSpeed, factors.MoveSpeed);

        void Scale(StatType stat, float factor)
        {
            if (factor != 1)
                stats.AddModifier(stat, new(factor - 1, ModifierType.Percent, this, StatModifierLayer.Run));
        }
    }
}
