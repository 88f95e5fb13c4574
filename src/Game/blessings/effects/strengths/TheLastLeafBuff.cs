public sealed class TheLastLeafBuff : BlessBuff
{
    /// <summary>A part of all life.</summary>
    public required float littleLife;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveTheLastLeafEffect(player, instance, this);
}

/// <summary>With little life and no shield left, the hero strikes hardest.</summary>
public sealed class ActiveTheLastLeafEffect(Player player, BlessInstance instance, TheLastLeafBuff buff)
    : LittleLifeEffect(player, instance, buff.littleLife, StatType.Attack, ModifierType.Percent)
{
    protected override float Bonus => ValueOf(BlessTag.Power);
}
