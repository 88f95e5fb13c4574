public sealed class LastDanceBuff : BlessBuff
{
    /// <summary>A part of all life.</summary>
    public required float littleLife;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveLastDanceEffect(player, instance, this);
}

/// <summary>Without a shield and close to death, more hits are critical.</summary>
public sealed class ActiveLastDanceEffect(Player player, BlessInstance instance, LastDanceBuff buff)
    : LittleLifeEffect(player, instance, buff.littleLife, StatType.CriticalRate, ModifierType.Const)
{
    const float Points = 100;

    protected override float Bonus => Points * ValueOf(BlessTag.Power);
}
