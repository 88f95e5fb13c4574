/// <summary>
/// Karma makes enemies stronger, also those who live already: they keep the part of their health that is left.
/// </summary>
public partial class Enemy
{
    /// <summary>
    /// A source of its own, since ResetVariant removes all modifiers whose source is the enemy
    /// itself, and karma's speeds must outlast that.
    /// </summary>
    readonly object _karmaActionSpeedSource = new();

    float _attackWithoutKarma,
        _healthWithoutKarma;
    EnemyFactors _appliedKarmaScaling = EnemyFactors.One;
    bool _hasKarmaScalingBase;
    /// <summary>
    /// The exact part of health left, kept between changes. With 1 of 3 health it is 1/3; at a
    /// maximum of 4 that rounds to 1, and at 12 it gives 4, where a part taken anew from 1 of 4
    /// would give 3.
    /// </summary>
    double _karmaHpRatio = 1;
    /// <summary>
    /// The health that karma set last. While both values still match, nothing else has changed the
    /// health and the kept ratio holds; -1 matches no living enemy, so the first refresh measures
    /// it.
    /// </summary>
    int _lastKarmaHp = -1,
        _lastKarmaMaxHp = -1;

    /// <summary>False for those whose health follows somebody else's.</summary>
    protected virtual bool UseKarmaMaxHpScaling => true;

    protected static EnemyFactors Karma => KarmaManager.Instance.Enemies.Factors;

    EnemyFactors KarmaForThis => UseKarmaMaxHpScaling ? Karma : Karma with { Health = 1 };

    /// <summary>Karma raises an enemy from the stats that it has here.</summary>
    public virtual void CaptureKarmaScalingBaseStats(AttributeSystem stats)
    {
        _appliedKarmaScaling = KarmaForThis;
        // The stats given here already contain karma, so it is divided out: an attack of 150 at a
        // factor of 1.5 is kept as 100. The lower bound keeps the divisor from getting too small.
        _attackWithoutKarma =
            stats.GetBaseStat(StatType.Attack) / Math.Max(EnemyKarma.LeastFactor, _appliedKarmaScaling.Attack);
        _healthWithoutKarma =
            stats.GetBaseStat(StatType.Hp) / Math.Max(EnemyKarma.LeastFactor, _appliedKarmaScaling.Health);
        ApplyKarmaSpeeds(stats, _appliedKarmaScaling);
        (_hasKarmaScalingBase, _lastKarmaHp, _lastKarmaMaxHp) = (true, -1, -1);
    }

    /// <summary>After karma has changed.</summary>
    public void RefreshKarmaScaling()
    {
        if (
            !_hasKarmaScalingBase
            || IsDie
            || HealthSystem is not { IsInitialized: true, CurrentHp: >= 1, MaxHp: >= 1 } health
        )
            return;
        EnemyFactors scaling = KarmaForThis;
        if (scaling.IsNear(_appliedKarmaScaling))
            return;
        // Rounded health would lose a little of its part with each change.
        if (health.CurrentHp != _lastKarmaHp || health.MaxHp != _lastKarmaMaxHp)
            _karmaHpRatio = health.CurrentHp / (double)health.MaxHp;
        AttributeSystem.BeginBatchUpdate();
        try
        {
            // Starts from the value without karma, so that repeated changes don't multiply: 100
            // goes to 150 at 1.5, then to 200 at 2.
            AttributeSystem.SetBaseStat(StatType.Attack, _attackWithoutKarma * scaling.Attack);
            AttributeSystem.SetBaseStat(StatType.Hp, _healthWithoutKarma * scaling.Health);
            ApplyKarmaSpeeds(AttributeSystem, scaling);
            _appliedKarmaScaling = scaling;
            if (health.UsesExtendedBossHealth)
                health.RefreshExtendedBossMaximum(preserveRatio: true);
            else
            {
                // Limited before the cast, since a product beyond the range of int would not fit.
                health.SetEnemyKarmaScaledHealth((int)Math.Min(int.MaxValue, Math.Round(_karmaHpRatio * health.MaxHp)));
                (_lastKarmaHp, _lastKarmaMaxHp) = (health.CurrentHp, health.MaxHp);
            }
        }
        finally
        {
            AttributeSystem.EndBatchUpdate();
        }
    }

    void ApplyKarmaSpeeds(AttributeSystem stats, EnemyFactors scaling)
    {
        // The old speeds go first, or each refresh would add to the last. A factor of 1 then
        // leaves no modifier, and 1.2 adds 0.2.
        stats.RemoveAllModifiersFromSource(_karmaActionSpeedSource, emitDirty: false);
        Scale(StatType.AttackSpeed, scaling.AttackSpeed);
        Scale(StatType.MoveSpeed, scaling.MoveSpeed);

        void Scale(StatType stat, float factor)
        {
            if (factor != 1)
                stats.AddModifier(
                    stat,
                    new(factor - 1, ModifierType.Percent, _karmaActionSpeedSource, StatModifierLayer.Run)
                );
        }
    }
}
