public sealed class GuardianNecklaceBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveGuardianNecklaceEffect(player, instance);
}

/// <summary>A hit that the hero takes now and then makes it strike harder for a while.</summary>
public sealed class ActiveGuardianNecklaceEffect(Player player, BlessInstance instance)
    : BlessingEffect(player, instance)
{
    const float AttackBonus = 0.5f;

    float _currentChance,
        _currentDuration;

    protected override void Begin() => OnDamaged(MaybeRage);

    protected override void RecalculateStats()
    {
        Keep(BlessTag.Time, ref _currentDuration);
        Keep(BlessTag.Chance, ref _currentChance);
    }

    void MaybeRage(DamageInfo hit)
    {
        if (Rolls(_currentChance))
            Boost(Co_SetStat(StatType.Attack, ModifierType.Percent, AttackBonus, _currentDuration));
    }
}
