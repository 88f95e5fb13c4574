/// <summary>
/// Sets up a held-skill effect whose stacks raise critical damage; the stacking itself is left to
/// SharpenedSkillEffect. The time per stack is fixed by the buff and set once in Begin, while the
/// stack limit is read again at each recalculation and then applied.
/// </summary>
public sealed class CompressedWarheadBuff : ReleasedBuff
{
    public required float criticalDamagePerStack,
        secondsToStack;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveCompressedWarheadEffect(player, instance, this);
}

/// <summary>The longer the skill is held, the more damage its critical hits do.</summary>
public sealed class ActiveCompressedWarheadEffect(Player player, BlessInstance instance, CompressedWarheadBuff buff)
    : SharpenedSkillEffect<CompressedWarheadBuff>(
        player,
        instance,
        buff,
        StatType.CriticalDamage,
        BonusType.ConstCriticalDamage,
        buff.criticalDamagePerStack
    )
{
    protected override void Begin() => SecondsToStack = Buff.secondsToStack;

    protected override void RecalculateStats()
    {
        MostStacks = CountOf(BlessTag.Scale);
        Apply();
    }
}
