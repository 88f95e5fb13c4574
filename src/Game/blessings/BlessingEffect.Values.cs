using System.Collections;
using Engine;

/// <summary>What a blessing's record says for its grades, and what that changes in the hero's stats.</summary>
public abstract partial class BlessingEffect
{
    /// <summary>The value of the tag's grade; null where the record has none.</summary>
    protected float? ValueOf(BlessTag tag) => ConditionOf(tag)?.ValueAt(Instance.GetGradeForTag(tag));

    /// <summary>As <see cref="ValueOf"/>, but where the record has none, the old value stays.</summary>
    protected void Keep(BlessTag tag, ref float value) => value = ValueOf(tag) ?? value;

    /// <summary>As <see cref="ValueOf"/>, but grades beyond the record's count as its last one.</summary>
    /// <param name="usual">For a tag that it lacks.</param>
    protected float NearestValueOf(BlessTag tag, float usual = 0) =>
        ConditionOf(tag)?.GetValueForActiveBlessingGrade(Instance.GetGradeForTag(tag)) ?? usual;

    /// <summary>As <see cref="ValueOf"/>, for chances and parts: 30 means the same as 0.3.</summary>
    protected float? PartOf(BlessTag tag) =>
        ValueOf(tag) is { } value
            ? value > 1
                ? value / 100
                : value
            : null;

    /// <summary>As <see cref="ValueOf"/>, for what is counted: whole, and at least 1.</summary>
    protected int? CountOf(BlessTag tag) => ValueOf(tag) is { } value ? Math.Max(1, (int)MathF.Round(value)) : null;

    /// <summary>As <see cref="ValueOf"/>, for what comes with the charge: written in percent of a stage.</summary>
    protected float StagesOf(BlessTag tag, float usual = 1) =>
        ValueOf(tag) is { } percent ? Math.Max(0.01f, percent / 100) : usual;

    /// <summary>What the power of the blessing adds to the damage of that attack, for one use of it.</summary>
    /// <param name="usual">For blessings that don't grow with power.</param>
    protected AttackModifier PowerFor(AttackData attack, float usual = 0) =>
        new(this, BonusType.PercentDamage, PowerPercentFor(attack, usual));

    protected float PowerPercentFor(AttackData attack, float usual = 0) =>
        ConditionData.ToPercentDamageModifierForAdditiveDamageRate(
            attack.damageRate,
            ConditionOf(BlessTag.Power)?.GetAdditiveDamageRateForBlessingGrade(Instance.GetGradeForTag(BlessTag.Power))
                ?? usual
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

    protected ConditionData? ConditionOf(BlessTag tag)
    {
        foreach (ConditionData condition in Instance.BaseData.buffEffect.possibleConditions)
            if (condition.possibleTag == tag)
                return condition;
        return null;
    }
}
