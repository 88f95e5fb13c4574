public sealed class QuasarNeedleBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveQuasarNeedleEffect(player, instance);
}

/// <summary>The higher the critical rate, the more damage critical hits do.</summary>
public sealed class ActiveQuasarNeedleEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    const float Smallest = 0.0001f;

    float _critDamagePerCritRate,
        _lastCritRate;

    float CriticalRate => Hero.AttributeSystem.GetCalculateStat(StatType.CriticalRate);

    protected override void Begin()
    {
        EventManager events = EventManager.Instance;
        Listen(() => events.OnStatsRecalculated += Follow, () => events.OnStatsRecalculated -= Follow);
    }

    protected override void RecalculateStats()
    {
        _critDamagePerCritRate = ValueOf(BlessTag.Power);
        Apply();
    }

    /// <summary>The effect's own change calls this too, but leaves the critical rate as it is.</summary>
    void Follow()
    {
        if (MathF.Abs(CriticalRate - _lastCritRate) > Smallest)
            Apply();
    }

    void Apply()
    {
        _lastCritRate = CriticalRate;
        SetStat(StatType.CriticalDamage, ModifierType.Const, _lastCritRate * _critDamagePerCritRate);
    }
}
