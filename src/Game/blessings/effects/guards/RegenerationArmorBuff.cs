public sealed class RegenerationArmorBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveRegenerationArmorEffect(player, instance);
}

/// <summary>A blocked blow may heal.</summary>
public sealed class ActiveRegenerationArmorEffect(Player player, BlessInstance instance)
    : BlessingEffect(player, instance)
{
    const float DefaultHealChance = 0.3f,
        HealFractionOfMaxHp = 0.05f;

    float _healChance;

    protected override void Begin()
    {
        Listen(() => Hero.HealthSystem.OnBlocked += MaybeHeal, () => Hero.HealthSystem.OnBlocked -= MaybeHeal);
    }

    protected override void RecalculateStats() =>
        _healChance = Math.Clamp(NearestValueOf(BlessTag.Chance, DefaultHealChance), 0, 1);

    void MaybeHeal(DamageInfo blow)
    {
        if (!Rolls(_healChance))
            return;
        FlashIcon();
        Hero.HealthSystem.Heal(Math.Max(1, (int)MathF.Round(Hero.HealthSystem.MaxHp * HealFractionOfMaxHp)));
    }
}
