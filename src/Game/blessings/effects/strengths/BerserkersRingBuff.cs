public sealed class BerserkersRingBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBerserkersRingEffect(player, instance);
}

/// <summary>The hero strikes harder, and never has more than half of its life.</summary>
public sealed class ActiveBerserkersRingEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    protected override void Begin()
    {
        HealthSystem health = Hero.HealthSystem;
        Listen(() => health.RegisterCurrentHpCap(GetHealthCap), () => health.UnregisterCurrentHpCap(GetHealthCap));
        Listen(() => health.OnHealing += HealingFor, () => health.OnHealing -= HealingFor);
        // Some healing passes the others, such as what is added to it later, or a save.
        Listen(() => health.OnHealthChanged += Watch, () => health.OnHealthChanged -= Watch);
        Watch(health.CurrentHp, health.CurrentHp, health.MaxHp);
    }

    protected override void RecalculateStats() =>
        SetStat(StatType.Attack, ModifierType.Percent, ValueOf(BlessTag.Power));

    static int HalfOf(int maxHp) => (maxHp + 1) / 2;

    /// <summary>Each ring has a cap of its own, or taking one away would take the other's as well.</summary>
    int GetHealthCap(int maxHp) => HalfOf(maxHp);

    int HealingFor(int amount) => Math.Clamp(HalfOf(Hero.HealthSystem.MaxHp) - Hero.HealthSystem.CurrentHp, 0, amount);

    void Watch(int current, int previous, int maximum)
    {
        if (current > HalfOf(maximum))
            Hero.HealthSystem.SetCurrentHealth(HalfOf(maximum), Hero.HealthSystem.CurrentShield);
    }
}
