using System.Collections;
using Engine;

/// <summary>Reads the values of the blessing's record for its grades, and changes the hero's stats by them.</summary>
public abstract partial class BlessingEffect
{
    /// <summary>The value that the record gives to the tag's grade.</summary>
    protected float ValueOf(BlessTag tag) =>
        ConditionOf(tag).ValueAt(Instance.GetGradeForTag(tag)) ?? throw Lacking(tag);

    /// <summary>As <see cref="ValueOf"/>, for whole numbers.</summary>
    protected int CountOf(BlessTag tag) => (int)ValueOf(tag);

    /// <summary>
    /// As <see cref="ValueOf"/>, in stages of the skill's charge. Records give it in percent of a stage.
    /// </summary>
    protected float StagesOf(BlessTag tag) => ValueOf(tag) / 100;

    /// <summary>The damage that the blessing's power adds to one use of the attack.</summary>
    protected AttackModifier PowerFor(AttackData attack) => new(this, BonusType.PercentDamage, PowerPercentFor(attack));

    /// <summary>The same bonus as a fraction: 0.2 is 20 % more. 0 for blessings that don't grow with power.</summary>
    protected float PowerPercentFor(AttackData attack) =>
        ConditionData.ToPercentDamageModifierForAdditiveDamageRate(
            attack.damageRate,
            FindCondition(BlessTag.Power)
                ?.GetAdditiveDamageRateForBlessingGrade(Instance.GetGradeForTag(BlessTag.Power))
                ?? 0
        );

    /// <summary>Lets one use of the attack strike with that damage rate instead of its own.</summary>
    protected AttackModifier ReplaceDamage(AttackData attack, float damageRate) =>
        new(
            this,
            BonusType.PercentDamage,
            ConditionData.ToPercentDamageModifierForAdditiveDamageRate(
                attack.damageRate,
                damageRate - attack.damageRate
            )
        );

    /// <summary>Sets this effect's bonus to a stat, in place of its previous one. 0 removes it.</summary>
    protected void SetStat(StatType stat, ModifierType type, float value)
    {
        if (HasEnded)
            return;
        Replace(stat, type, value);
        Hero.AttributeSystem.ForceRecalculate();
    }

    /// <summary>Improves movement, attack, defence and critical hits by that fraction. 0 removes the bonus.</summary>
    protected void SetFightingStats(float part)
    {
        if (HasEnded)
            return;
        Hero.AttributeSystem.BeginBatchUpdate();
        foreach (StatType stat in (ReadOnlySpan<StatType>)[StatType.Attack, StatType.MoveSpeed, StatType.AttackSpeed])
            Replace(stat, ModifierType.Percent, part);
        Replace(StatType.DefenceRate, ModifierType.Const, part);
        Replace(StatType.CriticalRate, ModifierType.Const, part * 100);
        Replace(StatType.CriticalDamage, ModifierType.Const, part);
        Hero.AttributeSystem.EndBatchUpdate();
    }

    /// <summary>
    /// Changes a stat for some seconds in the time of blessings. Run it through <see cref="Boost"/>, which stops the
    /// previous one: that would otherwise remove the new bonus when it ends.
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

    /// <summary>The record's entry for a tag without which the effect can't work.</summary>
    protected ConditionData ConditionOf(BlessTag tag) => FindCondition(tag) ?? throw Lacking(tag);

    protected ConditionData? FindCondition(BlessTag tag)
    {
        foreach (ConditionData condition in Instance.BaseData.buffEffect.possibleConditions)
            if (condition.possibleTag == tag)
                return condition;
        return null;
    }

    void Replace(StatType stat, ModifierType type, float value) =>
        Hero.AttributeSystem.ReplaceModifier(stat, new(value, type, this, StatModifierLayer.Run));

    InvalidOperationException Lacking(BlessTag tag) => new($"{Instance.BaseData.Name} has no values for {tag}.");
}
