using Engine;

public sealed class IgnitionBuff : BlessBuff
{
    /// <summary>Seen and heard where an enemy catches fire.</summary>
    public required Template spark;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveIgnitionEffect(player, instance, spark);
}

/// <summary>A normal hit may set its target on fire. The record's entry for Time says how it burns.</summary>
public sealed class ActiveIgnitionEffect(Player player, BlessInstance instance, Template spark)
    : ConditionAnswer(player, instance, spark)
{
    protected override void Afflict(ConditionHandler conditions) =>
        conditions.AddEffect(ConditionOf(BlessTag.Time), Hero, Instance, Instance.GetGradeForTag(BlessTag.Time));
}
