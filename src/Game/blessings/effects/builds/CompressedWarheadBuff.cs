public sealed class CompressedWarheadBuff : GatheringBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveCompressedWarheadEffect(player, instance, this);
}

/// <summary>The longer the skill is held, the harder its critical hits are.</summary>
public sealed class ActiveCompressedWarheadEffect(Player player, BlessInstance instance, CompressedWarheadBuff buff)
    : SharpenedSkillEffect(
        player,
        instance,
        buff,
        StatType.CriticalDamage,
        BonusType.ConstCriticalDamage,
        CritDamageBonusPerStack
    )
{
    const float CritDamageBonusPerStack = 0.2f,
        TickInterval = 0.3f;
    const int UsualStacks = 2;

    protected override void Begin() => SecondsToStack = TickInterval;

    protected override void RecalculateStats()
    {
        MostStacks = (int)MathF.Round(ValueOf(BlessTag.Scale) ?? UsualStacks);
        Apply();
    }
}
