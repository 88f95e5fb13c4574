public sealed class SpoonBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveSpoonEffect(player, instance);
}

/// <summary>A little armour, and a shield to begin with.</summary>
public sealed class ActiveSpoonEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    const float ShieldPart = 0.1f;

    float _currentDefenseBonus;

    protected override void Begin()
    {
        // Once for each spoon, also when the run goes on after a break.
        if (Instance.customStateValue != 0)
            return;
        Hero.HealthSystem.RestoreShield(Hero.HealthSystem.GetAmountFromMaxHpPercent(ShieldPart));
        Instance.customStateValue = 1;
    }

    protected override void RecalculateStats()
    {
        Keep(BlessTag.Power, ref _currentDefenseBonus);
        SetStat(StatType.DefenceRate, ModifierType.Const, _currentDefenseBonus);
        FlashIcon();
    }
}
