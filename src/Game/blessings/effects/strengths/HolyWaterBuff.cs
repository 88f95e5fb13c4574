public sealed class HolyWaterBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveHolyWaterEffect(player, instance);
}

/// <summary>The fuller the shield, the harder the blows.</summary>
public sealed class ActiveHolyWaterEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    float _bonusAtFullShield,
        _bonus;

    protected override void Begin()
    {
        Listen(() => Hero.HealthSystem.OnShieldChanged += Apply, () => Hero.HealthSystem.OnShieldChanged -= Apply);
        Listen(
            () => Hero.AttributeSystem.OnMaxHpCalculated += ApplyAgain,
            () => Hero.AttributeSystem.OnMaxHpCalculated -= ApplyAgain
        );
    }

    protected override void RecalculateStats()
    {
        _bonusAtFullShield = ValueOf(BlessTag.Power);
        ApplyAgain(0);
    }

    void ApplyAgain(float maxHp) => Apply(Hero.HealthSystem.CurrentShield);

    void Apply(int shield)
    {
        int most = Hero.HealthSystem.MaxHp;
        float bonus = most < 1 ? 0 : Math.Clamp((float)shield / most, 0, 1) * _bonusAtFullShield;
        if (Math.Abs(bonus - _bonus) < 0.000001f)
            return;
        SetStat(StatType.Attack, ModifierType.Percent, _bonus = bonus);
        if (bonus > 0)
            FlashIcon();
    }
}
