public sealed class BerserkersRingBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBerserkersRingEffect(player, instance);
}

/// <summary>The hero strikes harder, but never has more than half of his maximum life.</summary>
public sealed class ActiveBerserkersRingEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    protected override void Begin()
    {
        HealthSystem health = Hero.HealthSystem;
        Listen(() => health.RegisterCurrentHpCap(GetHealthCap), () => health.UnregisterCurrentHpCap(GetHealthCap));
        Listen(() => health.OnHealing += HealingFor, () => health.OnHealing -= HealingFor);
        // Some changes of life pass neither of these, such as loading a save.
        Listen(() => health.OnHealthChanged += Watch, () => health.OnHealthChanged -= Watch);
        Watch(health.CurrentHp, health.CurrentHp, health.MaxHp);
    }

    protected override void RecalculateStats() =>
        SetStat(StatType.Attack, ModifierType.Percent, ValueOf(BlessTag.Power));

    static int HalfOf(int maxHp) => (maxHp + 1) / 2;

    /// <summary>
    /// Not static, so that each ring registers a cap of its own: removing one must not remove that of another ring.
    /// </summary>
    int GetHealthCap(int maxHp) => HalfOf(maxHp);

    int HealingFor(int amount) => Math.Clamp(HalfOf(Hero.HealthSystem.MaxHp) - Hero.HealthSystem.CurrentHp, 0, amount);

    void Watch(int current, int previous, int maximum)
    {
        if (current > HalfOf(maximum))
            Hero.HealthSystem.SetCurrentHealth(HalfOf(maximum), Hero.HealthSystem.CurrentShield);
    }
}
