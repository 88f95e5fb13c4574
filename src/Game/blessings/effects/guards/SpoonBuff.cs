public sealed class SpoonBuff : BlessBuff
{
    /// <summary>The shield, as a part of all life.</summary>
    public required float shieldPart;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveSpoonEffect(player, instance, this);
}

/// <summary>A little armour, and a shield to begin with.</summary>
public sealed class ActiveSpoonEffect(Player player, BlessInstance instance, SpoonBuff buff)
    : BlessingEffect(player, instance)
{
    protected override void Begin()
    {
        // Each spoon gives its shield once, also when the run goes on after a break.
        if (Instance.customStateValue != 0)
            return;
        Hero.HealthSystem.RestoreShield(Hero.HealthSystem.GetAmountFromMaxHpPercent(buff.shieldPart));
        Instance.customStateValue = 1;
    }

    protected override void RecalculateStats()
    {
        SetStat(StatType.DefenceRate, ModifierType.Const, ValueOf(BlessTag.Power));
        FlashIcon();
    }
}
