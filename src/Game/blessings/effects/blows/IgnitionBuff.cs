using Engine;

public sealed class IgnitionBuff : BlessBuff
{
    /// <summary>The fire. It hurts whenever the blessing's seconds for Time are over.</summary>
    public required ConditionData conditionData;

    /// <summary>Seen and heard where an enemy catches fire.</summary>
    public required Template spark;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveIgnitionEffect(player, instance, this);
}

/// <summary>A normal hit may set its target on fire.</summary>
public sealed class ActiveIgnitionEffect(Player player, BlessInstance instance, IgnitionBuff buff)
    : ConditionAnswer(player, instance, buff.spark)
{
    protected override void Afflict(ConditionHandler conditions) =>
        conditions.AddEffect(buff.conditionData, Hero, Instance, Instance.GetGradeForTag(BlessTag.Time));
}
