public sealed class SpoonBuff : BlessBuff
{
    /// <summary>The size of the shield, as a fraction of the maximum life.</summary>
    public required float shieldPart;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveSpoonEffect(player, instance, this);
}

/// <summary>Gives a little defence, and a shield once at the beginning.</summary>
public sealed class ActiveSpoonEffect(Player player, BlessInstance instance, SpoonBuff buff)
    : BlessingEffect(player, instance)
{
    protected override void Begin()
    {
        // Each spoon gives its shield only once, even if the run is resumed later.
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
