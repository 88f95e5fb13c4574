public sealed class SharkSawAnvilBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveSharkSawAnvilEffect(player, instance);
}

/// <summary>Critical hits bring more critical hits, for the rest of the run.</summary>
public sealed class ActiveSharkSawAnvilEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    const float CritRateBonusPerStack = 2;
    const int MaxStacks = 15;

    readonly StackCounter _stacks = new(player, instance);
    float _procChance;

    protected override void Begin()
    {
        _stacks.Restore(MaxStacks);
        OnCriticalHit(MaybeSharpen);
    }

    protected override void RecalculateStats()
    {
        _procChance = NearestValueOf(BlessTag.Chance);
        if (_procChance > 1)
            _procChance /= 100;
        Apply();
    }

    void MaybeSharpen(IDamageable? target, DamageInfo hit)
    {
        if (_procChance <= 0 || EnemyOf(target) is null || !Rolls(_procChance) || !_stacks.Gain(MaxStacks))
            return;
        Apply();
        FlashIcon();
    }

    void Apply() => SetStat(StatType.CriticalRate, ModifierType.Const, _stacks.Count * CritRateBonusPerStack);
}
