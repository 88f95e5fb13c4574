/*
 * Raises the hero's move and attack speed for a while when a critical hit wins its roll. The roll
 * hands a routine to Boost, and that routine sets the bonus, waits and takes it back.
 */
using System.Collections;
using Engine;

public sealed class LimitBreakBuff : BlessBuff
{
    public required float speedBonus;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveLimitBreakEffect(player, instance, this);
}

/// <summary>Critical hits may make the hero much quicker for a while.</summary>
public sealed class ActiveLimitBreakEffect(Player player, BlessInstance instance, LimitBreakBuff buff)
    : BlessingEffect(player, instance)
{
    float _currentDuration,
        _currentChance;

    protected override void Begin() => OnCriticalHit(MaybeHurry);

    protected override void RecalculateStats()
    {
        _currentDuration = ValueOf(BlessTag.Time);
        _currentChance = ValueOf(BlessTag.Chance);
    }

    void MaybeHurry(IDamageable? target, DamageInfo hit)
    {
        if (Rolls(_currentChance))
            Boost(Co_Hurry());
    }

    /// <summary>
    /// The duration is read once, when the wait begins, so a later recalculation doesn't change a
    /// boost that is already running.
    /// </summary>
    IEnumerator Co_Hurry()
    {
        SetBoth(buff.speedBonus);
        try
        {
            yield return Wait.Seconds(BlessingTimeHelper.GetScaledDuration(_currentDuration));
        }
        finally
        {
            // In a finally block, so that the bonus also goes when the routine is disposed of
            // before its wait is over.
            SetBoth(0);
        }
    }

    /// <summary>
    /// Start and end both go through here, so the two stats can't get out of step.
    /// </summary>
    void SetBoth(float value)
    {
        SetStat(StatType.MoveSpeed, ModifierType.Percent, value);
        SetStat(StatType.AttackSpeed, ModifierType.Percent, value);
    }
}
