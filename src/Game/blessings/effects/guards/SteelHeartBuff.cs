/// <summary>
/// Switches a flat defence bonus on and off by the hero's share of life. Apply runs after life
/// changes and after stats are recalculated, because either can move him across the threshold.
/// </summary>
public sealed class SteelHeartBuff : BlessBuff
{
    public required float defenceBonus;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveSteelHeartEffect(player, instance, this);
}

/// <summary>The hero takes less damage while he has little life left.</summary>
public sealed class ActiveSteelHeartEffect(Player player, BlessInstance instance, SteelHeartBuff buff)
    : BlessingEffect(player, instance)
{
    float _hpThresholdRatio;

    protected override void Begin() => OnLifeChanged(Apply);

    protected override void RecalculateStats()
    {
        _hpThresholdRatio = ValueOf(BlessTag.Scale);
        Apply();
    }

    void Apply()
    {
        HealthSystem health = Hero.HealthSystem;
        // Setting 0 takes the bonus away again after healing. With a ratio of 0.25 and a maximum
        // of 100, 25 life gets it and 26 doesn't.
        SetStat(
            StatType.DefenceRate,
            ModifierType.Const,
            health.CurrentHp <= _hpThresholdRatio * health.MaxHp ? buff.defenceBonus : 0
        );
    }
}
