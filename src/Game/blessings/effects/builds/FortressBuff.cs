public sealed class FortressBuff : ReleasedBuff
{
    public required int mostStacks;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveFortressEffect(player, instance, this);
}

/// <summary>
/// The longer the skill is held, the harder it strikes. If it isn't used, karma may keep the stacks for the next time.
/// </summary>
public sealed class ActiveFortressEffect(Player player, BlessInstance instance, FortressBuff buff)
    : HeldSkillEffect<FortressBuff>(player, instance, buff),
        IReleaseSkillBlessingEffect
{
    float _attackBonusPerStack;

    float Attack => Hero.AttributeSystem.GetCalculateStat(StatType.Attack);

    /// <summary>
    /// While the skill is held, the stacks raise the hero's attack. When it is let go, the skill takes that bonus over.
    /// </summary>
    public void ApplyReleaseSkillAttackBonus(AttackData attackData)
    {
        if (Stacks.Count < 1)
            return;
        float with = Attack;
        Stacks.Clear();
        Apply();
        float without = Attack;
        if (without > 0)
            Hero.AttackSystem.GetAttackInstance(attackData)
                ?.AddOneTimeModifier(new(this, BonusType.PercentDamage, with / without - 1));
        TellRelease(Buff.released);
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
