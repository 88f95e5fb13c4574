/// <summary>
/// Turns lucky critical hits on enemies into a lasting critical rate. Begin restores the saved
/// stacks and listens for critical hits; MaybeSharpen rolls for one more stack and Apply writes the
/// total to the hero's stat.
/// </summary>
public sealed class SharkSawAnvilBuff : BlessBuff
{
    public required float criticalRatePerStack;
    public required int mostStacks;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveSharkSawAnvilEffect(player, instance, this);
}

/// <summary>Each critical hit may raise the critical rate, for the whole run.</summary>
public sealed class ActiveSharkSawAnvilEffect(Player player, BlessInstance instance, SharkSawAnvilBuff buff)
    : BlessingEffect(player, instance)
{
    readonly StackCounter _stacks = new(player, instance);
    float _procChance;

    protected override void Begin()
    {
        _stacks.Restore(buff.mostStacks);
        OnCriticalHit(MaybeSharpen);
    }

    protected override void RecalculateStats()
    {
        _procChance = ValueOf(BlessTag.Chance);
        // Begin restores the stacks without applying them, so this call brings their rate to the
        // hero before any new gain.
        Apply();
    }

    void MaybeSharpen(IDamageable? target, DamageInfo hit)
    {
        // The order matters: Gain changes the count, so it must come after the check for an enemy
        // and the roll.
        if (EnemyOf(target) is null || !Rolls(_procChance) || !_stacks.Gain(buff.mostStacks))
            return;
        Apply();
        FlashIcon();
    }

    void Apply() => SetStat(StatType.CriticalRate, ModifierType.Const, _stacks.Count * buff.criticalRatePerStack);
}
