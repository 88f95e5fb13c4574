public sealed class LearningDeviceBuff : GatheringBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveLearningDeviceEffect(player, instance, this);
}

/// <summary>Each time the hero is healed, his critical hits do more damage, for the whole run.</summary>
public sealed class ActiveLearningDeviceEffect(Player player, BlessInstance instance, LearningDeviceBuff buff)
    : GatheringEffect<LearningDeviceBuff>(player, instance, buff)
{
    /// <summary>
    /// Far more than any run can reach. With still larger numbers the damage of a hit would overflow.
    /// </summary>
    const float MostSaved = 10_000;

    float _critDamageIncreasePerHeal,
        _totalCritDamageBonus;
    int _lastObservedHp,
        _lastObservedMaxHp;

    protected override void Begin()
    {
        // Players can write any number into the file.
        _totalCritDamageBonus = Instance.customStateValue is > 0 and var saved ? Math.Min(saved, MostSaved) : 0;
        HealthSystem health = Hero.HealthSystem;
        (_lastObservedHp, _lastObservedMaxHp) = (health.CurrentHp, health.MaxHp);
        Listen(() => health.OnHealthChanged += Observe, () => health.OnHealthChanged -= Observe);
        EventManager events = EventManager.Instance;
        Listen(() => events.OnConsumableItemAcquired += Drink, () => events.OnConsumableItemAcquired -= Drink);
    }

    protected override void RecalculateStats()
    {
        _critDamageIncreasePerHeal = ValueOf(BlessTag.Power);
        Apply();
    }

    void Observe(int now, int before, int most)
    {
        if (HasEnded)
            return;
        // Read anew: somebody who was told before may have changed the life again.
        HealthSystem health = Hero.HealthSystem;
        int gained = health.CurrentHp - _lastObservedHp;
        bool hasGrown = health.MaxHp > _lastObservedMaxHp;
        (_lastObservedHp, _lastObservedMaxHp) = (health.CurrentHp, health.MaxHp);
        if (health.IsRestoringSavedVitals)
            return;
        bool isHealed = gained > 0 || hasGrown;
        // While the board changes, life is taken and given back. That isn't healing.
        if (BlessingGradeRefreshScope.IsRefreshingFor(health))
            isHealed = gained > health.BingoClampRestorationInProgress;
        if (isHealed)
            Learn();
    }

    /// <summary>A potion counts even if the hero has full life.</summary>
    void Drink(ConsumableEffectType kind)
    {
        if (kind == ConsumableEffectType.Heal && Hero.HealthSystem.CurrentHp >= Hero.HealthSystem.MaxHp)
            Learn();
    }

    void Learn()
    {
        float before = _totalCritDamageBonus;
        if (before >= MostSaved)
            return;
        _totalCritDamageBonus = Math.Min(
            before + _critDamageIncreasePerHeal * StackCounter.RollGain(Hero, isFirst: before <= 0),
            MostSaved
        );
        Instance.customStateValue = _totalCritDamageBonus;
        Apply();
        TellGain((int)(_totalCritDamageBonus / _critDamageIncreasePerHeal));
    }

    void Apply() => SetStat(StatType.CriticalDamage, ModifierType.Const, _totalCritDamageBonus);
}
