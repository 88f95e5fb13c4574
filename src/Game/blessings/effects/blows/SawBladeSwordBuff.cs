/// <summary>
/// Makes an enemy bleed on each critical hit, without a roll.
/// </summary>
public sealed class SawBladeSwordBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveSawBladeSwordEffect(player, instance);
}

/// <summary>Critical hits make enemies bleed.</summary>
public sealed class ActiveSawBladeSwordEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    protected override void Begin() => OnCriticalHit(Cut);

    /// <summary>
    /// Nothing is kept here, because Cut reads the grade anew at each hit.
    /// </summary>
    protected override void RecalculateStats() { }

    void Cut(IDamageable? target, DamageInfo hit)
    {
        // Targets that are no enemies give null here, and the icon doesn't flash for them.
        if (EnemyOf(target)?.ConditionHandler is not { } conditions)
            return;
        conditions.AddEffect(StatusType.Bleed, Instance.GetGradeForTag(BlessTag.Time), Hero, this);
        FlashIcon();
    }
}
