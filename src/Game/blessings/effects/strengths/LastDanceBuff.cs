public sealed class LastDanceBuff : BlessBuff
{
    /// <summary>A part of all life.</summary>
    public required float littleLife;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveLastDanceEffect(player, instance, this);
}

/// <summary>Without a shield and close to death, more hits are critical.</summary>
public sealed class ActiveLastDanceEffect(Player player, BlessInstance instance, LastDanceBuff buff)
    : BlessingEffect(player, instance)
{
    const float Points = 100;

    float _rate,
        _given;

    protected override void Begin()
    {
        HealthSystem health = Hero.HealthSystem;
        Listen(() => health.OnShieldChanged += HearShield, () => health.OnShieldChanged -= HearShield);
        Listen(() => health.OnHealthChanged += HearHealth, () => health.OnHealthChanged -= HearHealth);
    }

    protected override void RecalculateStats()
    {
        _rate = ValueOf(BlessTag.Power);
        Update();
    }

    void HearShield(int shield) => Update();

    void HearHealth(int current, int previous, int maximum) => Update();

    void Update()
    {
        HealthSystem health = Hero.HealthSystem;
        bool isInDanger =
            health.CurrentShield < 1 && (health.MaxHp < 1 || (float)health.CurrentHp / health.MaxHp <= buff.littleLife);
        float before = _given,
            now = isInDanger ? _rate * Points : 0;
        if (now == before)
            return;
        SetStat(StatType.CriticalRate, ModifierType.Const, _given = now);
        if (before == 0)
            FlashIcon();
    }
}
