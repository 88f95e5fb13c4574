using System.Numerics;

/// <summary>
/// Karma makes enemies stronger, also those who live already: they keep the part of their health that is left.
/// </summary>
public partial class Enemy
{
    const float LeastFactor = 0.1f,
        SameFactors = 1e-10f;

    readonly object _karmaActionSpeedSource = new();

    // Attack, health, attack speed and move speed.
    Vector4 _baseStatsWithoutKarma,
        _appliedKarmaScaling = Vector4.One;
    bool _hasKarmaScalingBase;
    double _karmaHpRatio = 1;
    int _lastKarmaHp = -1,
        _lastKarmaMaxHp = -1;

    /// <summary>False for those whose health follows somebody else's.</summary>
    protected virtual bool UseKarmaMaxHpScaling => true;

    protected static Vector4 Karma =>
        new(
            KarmaManager.Instance.EnemyAttackMultiplier,
            KarmaManager.Instance.EnemyHealthMultiplier,
            KarmaManager.Instance.EnemyAttackSpeedMultiplier,
            KarmaManager.Instance.EnemyMoveSpeedMultiplier
        );

    Vector4 KarmaForThis => UseKarmaMaxHpScaling ? Karma : Karma with { Y = 1 };

    /// <summary>Karma raises an enemy from the stats that it has here.</summary>
    public virtual void CaptureKarmaScalingBaseStats(AttributeSystem stats)
    {
        _appliedKarmaScaling = KarmaForThis;
        _baseStatsWithoutKarma = new(
            stats.GetBaseStat(StatType.Attack) / Math.Max(LeastFactor, _appliedKarmaScaling.X),
            stats.GetBaseStat(StatType.Hp) / Math.Max(LeastFactor, _appliedKarmaScaling.Y),
            stats.GetBaseStat(StatType.AttackSpeed),
            stats.GetBaseStat(StatType.MoveSpeed)
        );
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
        Vector4 scaling = KarmaForThis;
        if (Vector4.DistanceSquared(scaling, _appliedKarmaScaling) < SameFactors)
            return;
        // Rounded health would lose a little of its part with each change.
        if (health.CurrentHp != _lastKarmaHp || health.MaxHp != _lastKarmaMaxHp)
            _karmaHpRatio = health.CurrentHp / (double)health.MaxHp;
        AttributeSystem.BeginBatchUpdate();
        try
        {
            AttributeSystem.SetBaseStat(StatType.Attack, _baseStatsWithoutKarma.X * scaling.X);
            AttributeSystem.SetBaseStat(StatType.Hp, _baseStatsWithoutKarma.Y * scaling.Y);
            ApplyKarmaSpeeds(AttributeSystem, scaling);
            _appliedKarmaScaling = scaling;
            if (health.UsesExtendedBossHealth)
                health.RefreshExtendedBossMaximum(preserveRatio: true);
            else
            {
                health.SetEnemyKarmaScaledHealth((int)Math.Min(int.MaxValue, Math.Round(_karmaHpRatio * health.MaxHp)));
                (_lastKarmaHp, _lastKarmaMaxHp) = (health.CurrentHp, health.MaxHp);
            }
        }
        finally
        {
            AttributeSystem.EndBatchUpdate();
        }
    }

    void ApplyKarmaSpeeds(AttributeSystem stats, Vector4 scaling)
    {
        stats.RemoveAllModifiersFromSource(_karmaActionSpeedSource, emitDirty: false);
        if (scaling.Z != 1)
            stats.AddModifier(
                StatType.AttackSpeed,
                new(scaling.Z - 1, ModifierType.Percent, _karmaActionSpeedSource, StatModifierLayer.Run)
            );
        if (scaling.W != 1)
            stats.AddModifier(
                StatType.MoveSpeed,
                new(scaling.W - 1, ModifierType.Percent, _karmaActionSpeedSource, StatModifierLayer.Run)
            );
    }
}
