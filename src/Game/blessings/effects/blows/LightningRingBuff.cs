using Engine;

public sealed class LightningRingBuff : BlessBuff
{
    /// <summary>Seen and heard where an enemy is shocked.</summary>
    public required Template spark;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveLightningRingEffect(player, instance, spark);
}

/// <summary>A normal hit may shock its target.</summary>
public sealed class ActiveLightningRingEffect(Player player, BlessInstance instance, Template spark)
    : ConditionAnswer(player, instance, spark)
{
    protected override void Afflict(ConditionHandler conditions) =>
        conditions.AddEffect(StatusType.Shock, Instance.GetGradeForTag(BlessTag.Time) + 1, Hero, this);
}
