public sealed class TheLastLeafBuff : BlessBuff
{
    /// <summary>How much counts as little life, as a fraction of the maximum.</summary>
    public required float littleLife;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveTheLastLeafEffect(player, instance, this);
}

/// <summary>With little life and no shield left, the hero strikes harder.</summary>
public sealed class ActiveTheLastLeafEffect(Player player, BlessInstance instance, TheLastLeafBuff buff)
    : LittleLifeEffect(player, instance, buff.littleLife, StatType.Attack, ModifierType.Percent)
{
    protected override float Bonus => ValueOf(BlessTag.Power);
}
