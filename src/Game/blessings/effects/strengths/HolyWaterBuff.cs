/// <summary>
/// Scales an attack bonus with the shield's share of maximum life, and recomputes it when shield,
/// life or grade changes.
/// </summary>
public sealed class HolyWaterBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveHolyWaterEffect(player, instance);
}

/// <summary>The larger the hero's shield, the harder he strikes.</summary>
public sealed class ActiveHolyWaterEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    float _bonusAtFullShield,
        _bonus;

    protected override void Begin()
    {
        OnShieldChanged(Apply);
        OnLifeChanged(Apply);
    }

    protected override void RecalculateStats()
    {
        _bonusAtFullShield = ValueOf(BlessTag.Power);
        Apply();
    }

    void Apply()
    {
        HealthSystem health = Hero.HealthSystem;
        // The cast avoids whole-number division. With 100 maximum life and a power of 0.4, a
        // shield of 50 gives 0.2, and 150 is capped at 0.4.
        float bonus = Math.Min(1, (float)health.CurrentShield / health.MaxHp) * _bonusAtFullShield;
        // Events that leave the bonus unchanged neither set the stat nor flash.
        if (bonus == _bonus)
            return;
        _bonus = bonus;
        SetStat(StatType.Attack, ModifierType.Percent, bonus);
        if (bonus > 0)
            FlashIcon();
    }
}
