public sealed class RedPillBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveRedPillEffect(player, instance);
}

/// <summary>Whoever has no shield sees further.</summary>
public sealed class ActiveRedPillEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    float _visionBonusPercent;

    protected override void Begin()
    {
        Listen(() => Hero.HealthSystem.OnShieldChanged += Look, () => Hero.HealthSystem.OnShieldChanged -= Look);
        AtEnd(() => PlayerVisionModifiers.For(Hero).Remove(this));
    }

    protected override void RecalculateStats()
    {
        _visionBonusPercent = ValueOf(BlessTag.Scale);
        Look(Hero.HealthSystem.CurrentShield);
    }

    void Look(int shield)
    {
        if (shield > 0)
        {
            PlayerVisionModifiers.For(Hero).Remove(this);
            return;
        }
        PlayerVisionModifiers.For(Hero).Set(this, _visionBonusPercent);
        FlashIcon();
    }
}
