public sealed class DoubleSlingshotBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveDoubleSlingShotEffect(player, instance);
}

/// <summary>Whatever the hero throws is now and then followed by another one.</summary>
public sealed class ActiveDoubleSlingShotEffect(Player player, BlessInstance instance)
    : BlessingEffect(player, instance)
{
    float _appliedChance;

    protected override void Begin() => AtEnd(() => Apply(0));

    protected override void RecalculateStats() => Apply(ValueOf(BlessTag.Chance));

    /// <summary>The part of the chance that this blessing has added: others add theirs.</summary>
    void Apply(float chance)
    {
        Hero.AttributeSystem.ProjectileDuplicateChance =
            Hero.AttributeSystem.ProjectileDuplicateChance - _appliedChance + chance;
        _appliedChance = chance;
    }
}
