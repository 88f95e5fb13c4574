public sealed class BloodPackBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBloodPackEffect(player, instance);
}

/// <summary>Now and then a new shield becomes life instead, and the hero's life grows by it.</summary>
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
        // The maximum as it was before this.
        _accumulatedMaxHpPercent += (float)amount / Hero.HealthSystem.MaxHp;
        SetStat(StatType.Hp, ModifierType.Percent, _accumulatedMaxHpPercent);
        Hero.HealthSystem.Heal(amount);
        FlashIcon();
        return 0;
    }
}
