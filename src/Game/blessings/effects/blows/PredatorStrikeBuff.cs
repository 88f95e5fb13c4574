/// <summary>
/// Makes a hit critical, by chance, if the enemy still has its full life.
/// </summary>
public sealed class PredatorStrikeBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActivePredatorStrikeEffect(player, instance);
}

/// <summary>A hit on an enemy with full life may be critical.</summary>
public sealed class ActivePredatorStrikeEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    float _chance;

    /// <summary>
    /// This has to be asked before the hit, because afterwards the damage would already be missing
    /// from the enemy's life.
    /// </summary>
    protected override void Begin() => OnBeforeHit(MaybeSharpen);

    protected override void RecalculateStats() => _chance = ValueOf(BlessTag.Chance);

    void MaybeSharpen(IDamageable? target, AttackInstance attack)
    {
        // The roll comes last, so it is made only for enemies with full life.
        if (
            EnemyOf(target) is { HealthSystem: var health }
            && health.CurrentHp64 == health.MaxHp64
            && RollsUpTo(_chance)
        )
            MakeCritical(attack);
    }
}
