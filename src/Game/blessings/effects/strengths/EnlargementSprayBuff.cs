/// <summary>
/// Adds the present grade's scale value to the hero's projectile size through a tuning registered
/// under this effect.
/// </summary>
public sealed class EnlargementSprayBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveEnlargementSprayEffect(player, instance);
}

/// <summary>The hero's projectiles are larger.</summary>
public sealed class ActiveEnlargementSprayEffect(Player player, BlessInstance instance)
    : BlessingEffect(player, instance)
{
    protected override void Begin() { }

    protected override void RecalculateStats()
    {
        float bonus = ValueOf(BlessTag.Scale);
        // Adds to the bonus instead of assigning it, so that what other tunings gave is kept.
        Hero.AttributeSystem.Tune(this, tuning => tuning.ProjectileScaleBonus += bonus);
    }
}
