public sealed class EnlargementSprayBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveEnlargementSprayEffect(player, instance);
}

/// <summary>The hero's projectiles are larger.</summary>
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

    /// <summary>Leaves the value alone if something else has changed it since.</summary>
    void TakeBack()
    {
        if (Hero.AttributeSystem.ProjectileScaleBonus == _scaleBonus)
            Hero.AttributeSystem.ProjectileScaleBonus = 0;
    }
}
