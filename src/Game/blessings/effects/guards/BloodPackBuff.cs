public sealed class BloodPackBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBloodPackEffect(player, instance);
}

/// <summary>
/// A shield that the hero gains may turn into life instead, which also raises his maximum by that amount.
/// </summary>
public sealed class ActiveBloodPackEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    float _currentChance,
        _accumulatedMaxHpPercent;

    protected override void Begin()
    {
        Listen(
            () => Hero.HealthSystem.OnShieldRestoring += ShieldFor,
            () => Hero.HealthSystem.OnShieldRestoring -= ShieldFor
        );
    }

    protected override void RecalculateStats() => _currentChance = ValueOf(BlessTag.Chance);

    int ShieldFor(int amount)
    {
        if (!Rolls(_currentChance))
            return amount;
        // Relative to the maximum before this gain.
        _accumulatedMaxHpPercent += (float)amount / Hero.HealthSystem.MaxHp;
        SetStat(StatType.Hp, ModifierType.Percent, _accumulatedMaxHpPercent);
        Hero.HealthSystem.Heal(amount);
        FlashIcon();
        return 0;
    }
}
