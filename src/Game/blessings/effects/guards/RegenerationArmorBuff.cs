/// <summary>
/// Heals the hero by chance when the health system reports a block. The size of the heal is fixed
/// in the buff, while the chance comes from the Chance tag.
/// </summary>
public sealed class RegenerationArmorBuff : BlessBuff
{
    /// <summary>The life that is healed, as a fraction of the maximum.</summary>
    public required float healPart;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveRegenerationArmorEffect(player, instance, this);
}

/// <summary>A blocked hit may heal the hero.</summary>
public sealed class ActiveRegenerationArmorEffect(Player player, BlessInstance instance, RegenerationArmorBuff buff)
    : BlessingEffect(player, instance)
{
    float _healChance;

    protected override void Begin()
    {
        Listen(() => Hero.HealthSystem.OnBlocked += MaybeHeal, () => Hero.HealthSystem.OnBlocked -= MaybeHeal);
    }

    protected override void RecalculateStats() => _healChance = ValueOf(BlessTag.Chance);

    void MaybeHeal(DamageInfo blow)
    {
        if (!Rolls(_healChance))
            return;
        FlashIcon();
        // At a maximum of 10 and a part of 0.25, 2.5 rounds to the even 2. At a maximum of 1, 0.25
        // rounds to 0 and is raised to 1, so a successful roll asks for at least one point.
        Hero.HealthSystem.Heal(Math.Max(1, (int)MathF.Round(Hero.HealthSystem.MaxHp * buff.healPart)));
    }
}
