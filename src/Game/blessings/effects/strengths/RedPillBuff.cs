/// <summary>
/// Sets a vision bonus while the shield is at 0 and removes it once there is one. Look decides this
/// on each shield change and recalculation.
/// </summary>
public sealed class RedPillBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveRedPillEffect(player, instance);
}

/// <summary>The hero sees farther while he has no shield.</summary>
public sealed class ActiveRedPillEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    float _visionBonusPercent;

    protected override void Begin()
    {
        OnShieldChanged(Look);
        // The modifier lives outside this effect, so it must be removed when the effect ends.
        AtEnd(() => PlayerVisionModifiers.For(Hero).Remove(this));
    }

    protected override void RecalculateStats()
    {
        _visionBonusPercent = ValueOf(BlessTag.Scale);
        Look();
    }

    void Look()
    {
        if (Hero.HealthSystem.CurrentShield > 0)
        {
            PlayerVisionModifiers.For(Hero).Remove(this);
            return;
        }
        // Set again even if already present, so that a new grade's value takes hold.
        PlayerVisionModifiers.For(Hero).Set(this, _visionBonusPercent);
        FlashIcon();
    }
}
