/// <summary>
/// Sets enemies on fire when an area attack hits them and the roll succeeds.
/// </summary>
public sealed class PyromaniacBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActivePyromaniacEffect(player, instance);
}

/// <summary>Area attacks may set on fire whom they hit.</summary>
public sealed class ActivePyromaniacEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    float _currentChance;

    protected override void Begin() => OnAreaHit(MaybeBurn);

    protected override void RecalculateStats() => _currentChance = ValueOf(BlessTag.Chance);

    void MaybeBurn(IDamageable? target, DamageInfo hit)
    {
        // Each hit rolls for itself, so one area attack may burn some of its targets and spare
        // others. Targets that are no enemies end here, too.
        if (!Rolls(_currentChance) || EnemyOf(target)?.ConditionHandler is not { } conditions)
            return;
        // The grade of the burning follows the Power tag, apart from the chance, which follows its
        // own tag.
        conditions.AddEffect(StatusType.Burn, Instance.GetGradeForTag(BlessTag.Power), Hero, this);
        FlashIcon();
    }
}
