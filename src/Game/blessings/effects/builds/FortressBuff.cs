public sealed class FortressBuff : GatheringBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveFortressEffect(player, instance, this);
}

/// <summary>
/// The longer the skill is held, the harder it strikes. What karma keeps of a charge that was given up goes into the
/// next one.
/// </summary>
public sealed class ActiveFortressEffect(Player player, BlessInstance instance, FortressBuff buff)
    : HeldSkillEffect(player, instance, buff),
        IReleaseSkillBlessingEffect
{
    const float UsualSeconds = 0.5f,
        UsualPower = 0.1f;
    const int MaxStacks = 10;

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
        MostStacks = MaxStacks;
        AtEnd(() => Instance.customStateValue = 0);
    }

    protected override void RecalculateStats()
    {
        _attackBonusPerStack = ValueOf(BlessTag.Power) ?? UsualPower;
        SecondsToStack = _attackBonusPerStack > 0 ? ValueOf(BlessTag.Time) ?? UsualSeconds : 0;
        Apply();
    }

    protected override void BeginHold()
    {
        if (!Stacks.TakeFrom(Instance, MaxStacks))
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
        SetStat(StatType.Attack, ModifierType.Percent, Math.Max(0, _attackBonusPerStack * Stacks.Count));
}
