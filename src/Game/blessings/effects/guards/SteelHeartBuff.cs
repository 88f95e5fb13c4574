public sealed class SteelHeartBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveSteelHeartEffect(player, instance);
}

/// <summary>Whoever is nearly dead is harder to hurt.</summary>
public sealed class ActiveSteelHeartEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    const float DefenseRateBonus = 0.1f,
        UsualPart = 0.2f;

    float _hpThresholdRatio;

    protected override void Begin() => OnLifeChanged(Apply);

    protected override void RecalculateStats()
    {
        _hpThresholdRatio = ValueOf(BlessTag.Scale) ?? UsualPart;
        Apply();
    }

    void Apply()
    {
        HealthSystem health = Hero.HealthSystem;
        SetStat(
            StatType.DefenceRate,
            ModifierType.Const,
            health.MaxHp >= 1 && _hpThresholdRatio > 0 && health.CurrentHp <= _hpThresholdRatio * health.MaxHp
                ? DefenseRateBonus
                : 0
        );
    }
}
