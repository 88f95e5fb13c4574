/// <summary>
/// Raises attack and sets a vision modifier, both from the present grade, whenever the stats are
/// recalculated.
/// </summary>
public sealed class BlindersBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBlindersEffect(player, instance);
}

/// <summary>The hero sees less, and strikes harder.</summary>
public sealed class ActiveBlindersEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    readonly PlayerVisionModifiers _sight = PlayerVisionModifiers.For(player);

    /// <summary>
    /// The modifier is stored under this effect as its key, so the same object must be used to take
    /// it away.
    /// </summary>
    protected override void Begin() => AtEnd(() => _sight.Remove(this));

    protected override void RecalculateStats()
    {
        SetStat(StatType.Attack, ModifierType.Percent, ValueOf(BlessTag.Power));
        _sight.Set(this, ValueOf(BlessTag.Scale));
        FlashIcon();
    }
}
