public sealed class TheLastLeafBuff : BlessBuff
{
    /// <summary>A part of all life.</summary>
    public required float littleLife;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveTheLastLeafEffect(player, instance, this);
}

/// <summary>With little life and no shield left, the hero strikes hardest.</summary>
public sealed class ActiveTheLastLeafEffect(Player player, BlessInstance instance, TheLastLeafBuff buff)
    : BlessingEffect(player, instance)
{
    float _currentDamageBonus;
    bool _isBuffActive;

    protected override void Begin()
    {
        OnLifeChanged(Check);
        void Hear(int shield) => Check();
        Listen(() => Hero.HealthSystem.OnShieldChanged += Hear, () => Hero.HealthSystem.OnShieldChanged -= Hear);
    }

    protected override void RecalculateStats()
    {
        _currentDamageBonus = ValueOf(BlessTag.Power);
        if (_isBuffActive)
            SetStat(StatType.Attack, ModifierType.Percent, _currentDamageBonus);
        Check();
    }

    void Check()
    {
        HealthSystem health = Hero.HealthSystem;
        bool isDue =
            health.CurrentShield < 1 && (health.MaxHp < 1 || health.CurrentHp / (float)health.MaxHp <= buff.littleLife);
        if (isDue == _isBuffActive)
            return;
        _isBuffActive = isDue;
        SetStat(StatType.Attack, ModifierType.Percent, isDue ? _currentDamageBonus : 0);
        if (isDue)
            FlashIcon();
    }
}
