/// <summary>
/// Gains an attack stack for each condition the hero applies to an enemy and gives stacks up when
/// he is damaged. The counter is bound to the instance and restored in Begin, before either event
/// can change it. Each change of the count or of the power per stack goes through Apply.
/// </summary>
public sealed class GasMaskBuff : GatheringBuff
{
    public required int mostStacks;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveGasMaskEffect(player, instance, this);
}

/// <summary>Each condition that the hero puts on an enemy makes him stronger, until he is hurt himself.</summary>
public sealed class ActiveGasMaskEffect(Player player, BlessInstance instance, GasMaskBuff buff)
    : GatheringEffect<GasMaskBuff>(player, instance, buff)
{
    readonly StackCounter _stacks = new(player, instance);
    float _powerPercentPerStack;

    protected override void Begin()
    {
        _stacks.Restore(Buff.mostStacks);
        EventManager events = EventManager.Instance;
        Listen(() => events.OnStatusEffectApplied += Gain, () => events.OnStatusEffectApplied -= Gain);
        OnDamaged(_ =>
        {
            // Without a loss, neither the stat nor the sound is touched.
            if (!_stacks.Lose())
                return;
            Apply();
            TellLoss();
        });
    }

    protected override void RecalculateStats()
    {
        _powerPercentPerStack = ValueOf(BlessTag.Power);
        Apply();
    }

    void Gain(Character target, Character? caster, ConditionData condition, int grade, object? source)
    {
        // The gain stands last because it changes the count: it may run only when caster, target
        // and kind of condition have passed.
        if (
            caster != Hero
            || target.HealthSystem.Faction != Faction.Enemy
            || condition.statusTypeToApply is StatusType.None or StatusType.Invincible or StatusType.Groggy
            || !_stacks.Gain(Buff.mostStacks)
        )
            return;
        Apply();
        TellGain(_stacks.Count);
    }

    void Apply() => SetStat(StatType.Attack, ModifierType.Percent, _powerPercentPerStack * _stacks.Count);
}
