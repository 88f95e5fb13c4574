public sealed class DoubleSlingshotBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveDoubleSlingShotEffect(player, instance);
}

/// <summary>Each projectile of the hero may be followed by a second one.</summary>
public sealed class ActiveDoubleSlingShotEffect(Player player, BlessInstance instance)
    : BlessingEffect(player, instance)
{
    protected override void Begin() { }

    protected override void RecalculateStats()
    {
        float chance = ValueOf(BlessTag.Chance);
        Hero.AttributeSystem.Tune(this, tuning => tuning.ProjectileDuplicateChance += chance);
    }
}
