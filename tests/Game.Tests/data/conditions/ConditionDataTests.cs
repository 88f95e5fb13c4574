/*
 * Checks two small calculations of ConditionData: the value for a grade, and the change of a
 * damage rate into a share of the attack's own.
 */
using Xunit;

public sealed class ConditionDataTests
{
    /// <summary>
    /// A 0 in the list counts as unset, so grade 0 takes the base value 2. Grade 7 lies past the
    /// end and takes the last entry, 3.
    /// </summary>
    [Theory]
    [InlineData(0, 2)]
    [InlineData(1, 3)]
    [InlineData(7, 3)]
    public void A_condition_without_a_value_for_the_lowest_grade_uses_its_base(int grade, float value)
    {
        var condition = new ConditionData
        {
            behaviorType = EffectBehaviorType.ModifyStat,
            baseValue = 2,
            valuesByGrade = [0, 3],
        };
        Assert.Equal(value, condition.GetValueForActiveBlessingGrade(grade));
    }

    /// <summary>
    /// The share is added / own, 0.5 / 2 = 0.25. An own rate of 0 gives 0 and no division by zero.
    /// </summary>
    [Theory]
    [InlineData(2, 0.5f, 0.25f)]
    [InlineData(0, 0.5f, 0)]
    public void An_added_damage_rate_becomes_a_part_of_the_attacks_own(float own, float added, float part) =>
        Assert.Equal(part, ConditionData.ToPercentDamageModifierForAdditiveDamageRate(own, added));
}
