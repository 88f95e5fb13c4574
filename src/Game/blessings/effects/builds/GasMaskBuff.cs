public sealed class GasMaskBuff : GatheringBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveGasMaskEffect(player, instance, this);
}

/// <summary>Whoever makes foes suffer grows stronger, until he is hurt himself.</summary>
public sealed class ActiveGasMaskEffect(Player player, BlessInstance instance, GasMaskBuff buff)
    : GatheringEffect(player, instance, buff)
{
    const int MaxStacks = 10;
    const float UsualPower = 0.02f;

    readonly StackCounter _stacks = new(player, instance);
    float _powerPercentPerStack;

    protected override void Begin()
    {
        _stacks.Restore(MaxStacks);
        EventManager events = EventManager.Instance;
        Listen(() => events.OnStatusEffectApplied += Gain, () => events.OnStatusEffectApplied -= Gain);
        OnDamaged(_ =>
        {
            if (!_stacks.Lose())
                return;
            Apply();
            TellLoss();
        });
    }

    protected override void RecalculateStats()
    {
        _powerPercentPerStack = ValueOf(BlessTag.Power) ?? UsualPower;
        Apply();
    }

    void Gain(Character? target, Character? caster, ConditionData condition, int grade, object? source)
    {
        if (
            HasEnded
            || caster != Hero
            || target?.HealthSystem is not { Faction: Faction.Enemy }
            || condition.statusTypeToApply is StatusType.None or StatusType.Invincible or StatusType.Groggy
            || !_stacks.Gain(MaxStacks)
        )
            return;
        Apply();
        TellGain(_stacks.Count);
    }

    void Apply() => SetStat(StatType.Attack, ModifierType.Percent, Math.Max(0, _powerPercentPerStack * _stacks.Count));
}
