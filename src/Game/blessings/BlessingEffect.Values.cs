using System.Collections;
using Engine;

/// <summary>What a blessing's record says for its grades, and what that changes in the hero's stats.</summary>
public abstract partial class BlessingEffect
{
    /// <summary>The value that the record gives to the tag's grade.</summary>
    protected float ValueOf(BlessTag tag) =>
        ConditionOf(tag).ValueAt(Instance.GetGradeForTag(tag)) ?? throw Lacking(tag);

    /// <summary>As <see cref="ValueOf"/>, for what is counted.</summary>
    protected int CountOf(BlessTag tag) => (int)ValueOf(tag);

    /// <summary>As <see cref="ValueOf"/>, for what comes with the charge: written in percent of a stage.</summary>
    protected float StagesOf(BlessTag tag) => ValueOf(tag) / 100;

    /// <summary>What the power of the blessing adds to the damage of that attack, for one use of it.</summary>
    protected AttackModifier PowerFor(AttackData attack) => new(this, BonusType.PercentDamage, PowerPercentFor(attack));

    /// <summary>Some blessings don't grow with power.</summary>
    protected float PowerPercentFor(AttackData attack) =>
        ConditionData.ToPercentDamageModifierForAdditiveDamageRate(
            attack.damageRate,
            FindCondition(BlessTag.Power)
                ?.GetAdditiveDamageRateForBlessingGrade(Instance.GetGradeForTag(BlessTag.Power))
                ?? 0
        );

    /// <summary>Lets one use of the attack strike at that damage rate, whatever its record says.</summary>
    protected AttackModifier ReplaceDamage(AttackData attack, float damageRate) =>
        new(
            this,
            BonusType.PercentDamage,
            ConditionData.ToPercentDamageModifierForAdditiveDamageRate(
                attack.damageRate,
                damageRate - attack.damageRate
            )
        );

    /// <summary>In place of what it gave to that stat before; 0 for nothing.</summary>
    protected void SetStat(StatType stat, ModifierType type, float value)
    {
        if (HasEnded)
            return;
        AttributeSystem stats = Hero.AttributeSystem;
        stats.RemoveModifiersFromSourceForStat(this, stat);
        if (value != 0)
            stats.AddModifier(stat, new(value, type, this, StatModifierLayer.Run));
        stats.ForceRecalculate();
    }

    /// <summary>The hero moves, strikes and guards better by that part; 0 for as usual.</summary>
    protected void SetFightingStats(float part)
    {
        Hero.AttributeSystem.BeginBatchUpdate();
        foreach (StatType stat in (ReadOnlySpan<StatType>)[StatType.Attack, StatType.MoveSpeed, StatType.AttackSpeed])
            SetStat(stat, ModifierType.Percent, part);
        SetStat(StatType.DefenceRate, ModifierType.Const, part);
        SetStat(StatType.CriticalRate, ModifierType.Const, part * 100);
        SetStat(StatType.CriticalDamage, ModifierType.Const, part);
        Hero.AttributeSystem.EndBatchUpdate();
    }

    /// <summary>
    /// Changes a stat for so many seconds of the blessings' time, best in <see cref="Boost"/>: whoever begins it anew
    /// must stop the old one first.
    /// </summary>
    protected IEnumerator Co_SetStat(StatType stat, ModifierType type, float value, float seconds)
    {
        SetStat(stat, type, value);
        try
        {
            yield return Wait.Seconds(BlessingTimeHelper.GetScaledDuration(seconds));
        }
        finally
        {
            SetStat(stat, type, 0);
        }
    }

    /// <summary>What the record says about a tag that the effect can't do without.</summary>
    protected ConditionData ConditionOf(BlessTag tag) => FindCondition(tag) ?? throw Lacking(tag);

    protected ConditionData? FindCondition(BlessTag tag)
    {
        foreach (ConditionData condition in Instance.BaseData.buffEffect.possibleConditions)
            if (condition.possibleTag == tag)
                return condition;
        return null;
    }

    InvalidOperationException Lacking(BlessTag tag) => new($"{Instance.BaseData.Name} has no values for {tag}.");
}
