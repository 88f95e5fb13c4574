/// <summary>
/// Scales flat defence with the hero's share of life, in tenths. Apply runs after life changes and
/// after stats are recalculated.
/// </summary>
public sealed class WeightBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveWeightEffect(player, instance);
}

/// <summary>The more life the hero has left, the less damage he takes.</summary>
public sealed class ActiveWeightEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    const int Tiers = 10;

    float _defensePerTier;

    protected override void Begin() => OnLifeChanged(Apply);

    protected override void RecalculateStats()
    {
        _defensePerTier = ValueOf(BlessTag.Power);
        Apply();
    }

    void Apply()
    {
        HealthSystem health = Hero.HealthSystem;
        // Integer division drops the remainder: 59 of 100 gives 5 tiers, and only full life gives
        // 10. The cast to long keeps the product from overflowing.
        int tiers = (int)((long)health.CurrentHp * Tiers / health.MaxHp);
        SetStat(StatType.DefenceRate, ModifierType.Const, tiers * _defensePerTier);
    }
}
