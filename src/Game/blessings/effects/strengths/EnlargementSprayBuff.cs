public sealed class EnlargementSprayBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveEnlargementSprayEffect(player, instance);
}

/// <summary>Whatever the hero throws is larger.</summary>
public sealed class ActiveEnlargementSprayEffect(Player player, BlessInstance instance)
    : BlessingEffect(player, instance)
{
    float _scaleBonus;

    protected override void Begin() => AtEnd(TakeBack);

    protected override void RecalculateStats()
    {
        _scaleBonus = ValueOf(BlessTag.Scale);
        Hero.AttributeSystem.ProjectileScaleBonus = _scaleBonus;
    }

    /// <summary>Leaves alone what somebody else has set since.</summary>
    void TakeBack()
    {
        if (Hero.AttributeSystem.ProjectileScaleBonus == _scaleBonus)
            Hero.AttributeSystem.ProjectileScaleBonus = 0;
    }
}
