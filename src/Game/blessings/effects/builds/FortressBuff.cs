public sealed class FortressBuff : GatheringBuff
{
    public required int mostStacks;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveFortressEffect(player, instance, this);
}

/// <summary>
/// The longer the skill is held, the harder it strikes. What karma keeps of a charge that was given up goes into the
/// next one.
/// </summary>
public sealed class ActiveFortressEffect(Player player, BlessInstance instance, FortressBuff buff)
    : HeldSkillEffect<FortressBuff>(player, instance, buff),
        IReleaseSkillBlessingEffect
{
    float _attackBonusPerStack;

    float Attack => Hero.AttributeSystem.GetCalculateStat(StatType.Attack);

    /// <summary>The stacks make the whole hero stronger, so what the skill gets is how much that was.</summary>
    public void ApplyReleaseSkillAttackBonus(AttackData attackData)
    {
        if (Stacks.Count < 1)
            return;
        float with = Attack;
        Stacks.Clear();
        Apply();
        float without = Attack;
        if (with > without && without > 0)
            Hero.AttackSystem.GetAttackInstance(attackData)
                ?.AddOneTimeModifier(new(this, BonusType.PercentDamage, with / without - 1));
        TellRelease();
    }

    protected override void Begin()
    {
        MostStacks = Buff.mostStacks;
        AtEnd(() => Instance.customStateValue = 0);
    }

    protected override void RecalculateStats()
    {
        _attackBonusPerStack = ValueOf(BlessTag.Power);
        SecondsToStack = ValueOf(BlessTag.Time);
        Apply();
    }

    protected override void BeginHold()
    {
        if (!Stacks.TakeFrom(Instance, MostStacks))
            return;
        Apply();
        TellGain(Stacks.Count);
    }

    protected override void EndHold()
    {
        if (Stacks.Count < 1)
            return;
        Stacks.StoreIn(Instance);
        Fall();
    }

    protected override void Apply() =>
        SetStat(StatType.Attack, ModifierType.Percent, _attackBonusPerStack * Stacks.Count);
}
