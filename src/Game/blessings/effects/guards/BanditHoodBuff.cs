/// <summary>
/// Makes the hero invincible for a time after damage: Begin subscribes Vanish, which uses the
/// duration that RecalculateStats last read from the Time tag, so a change of stats affects later
/// hits.
/// </summary>
public sealed class BanditHoodBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBanditHoodEffect(player, instance);
}

/// <summary>After a hit the hero can't be hurt for a moment.</summary>
public sealed class ActiveBanditHoodEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    float _currentInvincibilityBonus;

    protected override void Begin() => OnDamaged(Vanish);

    protected override void RecalculateStats() => _currentInvincibilityBonus = ValueOf(BlessTag.Time);

    void Vanish(DamageInfo hit)
    {
        Hero.ApplyInvincibilityWithBlink(_currentInvincibilityBonus);
        FlashIcon();
    }
}
