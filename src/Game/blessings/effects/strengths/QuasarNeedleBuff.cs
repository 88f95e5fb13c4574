public sealed class QuasarNeedleBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveQuasarNeedleEffect(player, instance);
}

/// <summary>The more hits are critical, the harder they are.</summary>
public sealed class ActiveQuasarNeedleEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    const float Smallest = 0.0001f;

    float _critDamagePerCritRate,
        _lastCritRate;
    bool _isApplyingBuff;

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

    /// <summary>Told also of what this itself changes.</summary>
    void Follow()
    {
        if (!_isApplyingBuff && MathF.Abs(CriticalRate - _lastCritRate) > Smallest)
            Apply();
    }

    void Apply()
    {
        _isApplyingBuff = true;
        try
        {
            _lastCritRate = CriticalRate;
            SetStat(StatType.CriticalDamage, ModifierType.Const, Math.Max(0, _lastCritRate * _critDamagePerCritRate));
        }
        finally
        {
            _isApplyingBuff = false;
        }
    }
}
