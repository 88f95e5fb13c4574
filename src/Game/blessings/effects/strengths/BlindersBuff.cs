public sealed class BlindersBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBlindersEffect(player, instance);
}

/// <summary>The hero sees less, and strikes harder.</summary>
public sealed class ActiveBlindersEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    readonly PlayerVisionModifiers _sight = PlayerVisionModifiers.For(player);
    float _attackBonus,
        _vision;

    protected override void Begin() => AtEnd(() => _sight.Remove(this));

    protected override void RecalculateStats()
    {
        _attackBonus = ValueOf(BlessTag.Power);
        _vision = ValueOf(BlessTag.Scale);
        SetStat(StatType.Attack, ModifierType.Percent, _attackBonus);
        _sight.Set(this, _vision);
        FlashIcon();
    }
}
