public sealed class BluePotionBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBluePotionEffect(player, instance);
}

/// <summary>The charged skill is ready sooner.</summary>
public sealed class ActiveBluePotionEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    float _reduction;

    protected override void Begin() { }

    protected override void RecalculateStats()
    {
        _reduction = ValueOf(BlessTag.Power);
        SetStat(StatType.ChargeTime, ModifierType.Percent, -_reduction);
        FlashIcon();
    }
}
