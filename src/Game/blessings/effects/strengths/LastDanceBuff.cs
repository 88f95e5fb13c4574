public sealed class LastDanceBuff : BlessBuff
{
    /// <summary>How much counts as little life, as a fraction of the maximum.</summary>
    public required float littleLife;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveLastDanceEffect(player, instance, this);
}

/// <summary>With little life and no shield left, more hits are critical.</summary>
public sealed class ActiveLastDanceEffect(Player player, BlessInstance instance, LastDanceBuff buff)
    : LittleLifeEffect(player, instance, buff.littleLife, StatType.CriticalRate, ModifierType.Const)
{
    const float Points = 100;

    protected override float Bonus => Points * ValueOf(BlessTag.Power);
}
