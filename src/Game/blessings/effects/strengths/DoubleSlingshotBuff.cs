public sealed class DoubleSlingshotBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveDoubleSlingShotEffect(player, instance);
}

/// <summary>Each projectile of the hero may be followed by a second one.</summary>
public sealed class ActiveDoubleSlingShotEffect(Player player, BlessInstance instance)
    : BlessingEffect(player, instance)
{
    float _appliedChance;

    protected override void Begin() => AtEnd(() => Apply(0));

    protected override void RecalculateStats() => Apply(ValueOf(BlessTag.Chance));

    /// <summary>Changes only this blessing's part of the chance, since others add theirs.</summary>
    void Apply(float chance)
    {
        Hero.AttributeSystem.ProjectileDuplicateChance =
            Hero.AttributeSystem.ProjectileDuplicateChance - _appliedChance + chance;
        _appliedChance = chance;
    }
}
