/// <summary>
/// Gives a timed percentage bonus to attack when the hero is damaged and a roll succeeds. Begin
/// subscribes MaybeRage, which combines the fixed bonus of the buff with the chance and duration
/// that RecalculateStats keeps up to date.
/// </summary>
public sealed class GuardianNecklaceBuff : BlessBuff
{
    public required float attackBonus;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveGuardianNecklaceEffect(player, instance, this);
}

/// <summary>When the hero is hurt, he may strike harder for a while.</summary>
public sealed class ActiveGuardianNecklaceEffect(Player player, BlessInstance instance, GuardianNecklaceBuff buff)
    : BlessingEffect(player, instance)
{
    float _currentChance,
        _currentDuration;

    protected override void Begin() => OnDamaged(MaybeRage);

    protected override void RecalculateStats()
    {
        _currentDuration = ValueOf(BlessTag.Time);
        _currentChance = ValueOf(BlessTag.Chance);
    }

    void MaybeRage(DamageInfo hit)
    {
        // A failed roll does nothing, so it doesn't cut short a bonus gained earlier.
        if (Rolls(_currentChance))
            Boost(Co_SetStat(StatType.Attack, ModifierType.Percent, buff.attackBonus, _currentDuration));
    }
}
