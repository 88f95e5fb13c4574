/// <summary>
/// Lowers the charge time by a percentage each time the stats are recalculated.
/// </summary>
public sealed class BluePotionBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBluePotionEffect(player, instance);
}

/// <summary>The charged skill is ready sooner.</summary>
public sealed class ActiveBluePotionEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    protected override void Begin() { }

    protected override void RecalculateStats()
    {
        // Negated because a shorter time is the gain: a power of 0.2 is set as -0.2.
        SetStat(StatType.ChargeTime, ModifierType.Percent, -ValueOf(BlessTag.Power));
        FlashIcon();
    }
}
