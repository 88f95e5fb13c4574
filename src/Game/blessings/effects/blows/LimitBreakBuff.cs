using System.Collections;
using Engine;

public sealed class LimitBreakBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveLimitBreakEffect(player, instance);
}

/// <summary>Critical hits may make the hero much quicker for a while.</summary>
public sealed class ActiveLimitBreakEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    const float SpeedBuffValue = 0.5f;

    float _currentDuration,
        _currentChance;

    protected override void Begin() => OnCriticalHit(MaybeHurry);

    protected override void RecalculateStats()
    {
        Keep(BlessTag.Time, ref _currentDuration);
        Keep(BlessTag.Chance, ref _currentChance);
    }

    void MaybeHurry(IDamageable? target, DamageInfo hit)
    {
        if (Rolls(_currentChance))
            Boost(Co_Hurry());
    }

    IEnumerator Co_Hurry()
    {
        SetBoth(SpeedBuffValue);
        try
        {
            yield return Wait.Seconds(BlessingTimeHelper.GetScaledDuration(_currentDuration));
        }
        finally
        {
            SetBoth(0);
        }
    }

    void SetBoth(float value)
    {
        SetStat(StatType.MoveSpeed, ModifierType.Percent, value);
        SetStat(StatType.AttackSpeed, ModifierType.Percent, value);
    }
}
