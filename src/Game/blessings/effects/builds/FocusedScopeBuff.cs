/// <summary>
/// Sets up a held-skill effect whose stacks raise the critical rate; SharpenedSkillEffect does the
/// stacking. Both the time per stack and the stack limit come from tags, so RecalculateStats sets
/// them and Begin has nothing to do.
/// </summary>
public sealed class FocusedScopeBuff : ReleasedBuff
{
    public required float criticalRatePerStack;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveFocusedScopeEffect(player, instance, this);
}

/// <summary>The longer the skill is held, the likelier it hits critically.</summary>
public sealed class ActiveFocusedScopeEffect(Player player, BlessInstance instance, FocusedScopeBuff buff)
    : SharpenedSkillEffect<FocusedScopeBuff>(
        player,
        instance,
        buff,
        StatType.CriticalRate,
        BonusType.ConstCriticalRate,
        buff.criticalRatePerStack
    )
{
    protected override void Begin() { }

    protected override void RecalculateStats()
    {
        SecondsToStack = ValueOf(BlessTag.Time);
        MostStacks = CountOf(BlessTag.Scale);
        Apply();
    }
}
