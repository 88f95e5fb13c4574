public sealed class FocusedScopeBuff : GatheringBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveFocusedScopeEffect(player, instance, this);
}

/// <summary>The longer the skill is held, the surer it finds a weak spot.</summary>
public sealed class ActiveFocusedScopeEffect(Player player, BlessInstance instance, FocusedScopeBuff buff)
    : SharpenedSkillEffect(
        player,
        instance,
        buff,
        StatType.CriticalRate,
        BonusType.ConstCriticalRate,
        CritRateBonusPerStack
    )
{
    const float CritRateBonusPerStack = 5,
        UsualSeconds = 1;
    const int UsualStacks = 3;

    protected override void Begin() { }

    protected override void RecalculateStats()
    {
        SecondsToStack = ValueOf(BlessTag.Time) ?? UsualSeconds;
        MostStacks = (int)MathF.Round(ValueOf(BlessTag.Scale) ?? UsualStacks);
        Apply();
    }
}
