/*
 * Checks how a stone's values are put into words, first for rolled lines with their names, then
 * for the amount a stone gives by itself.
 */
using Xunit;

public sealed class StoneWordsTests
{
    /// <summary>
    /// Percent values are fractions, so 0.125 becomes 12.5%, while constant ones are shown as they
    /// are, with at most one decimal: 12.34 becomes 12.3. Some stats differ: a constant cooldown or
    /// block chance gets a percent sign, constant critical damage is a fraction too, and block
    /// chance and charging speed show a plus for negative values. A key that isn't empty decides
    /// the name instead of the stat, and its ending #2 isn't shown.
    /// </summary>
    [Theory]
    [InlineData("", StatType.Attack, ModifierType.Const, 5, "Attack +5")]
    [InlineData("", StatType.Attack, ModifierType.Percent, 0.125f, "Attack +12.5%")]
    [InlineData("", StatType.Hp, ModifierType.Const, 12.34f, "Max health +12.3")]
    [InlineData("", StatType.Hp, ModifierType.Percent, 0.05f, "Max health +5%")]
    [InlineData("", StatType.Cooldown, ModifierType.Const, -0.5f, "Cooldown -0.5%")]
    [InlineData("", StatType.DefenceRate, ModifierType.Const, 3, "Block chance +3%")]
    [InlineData("", StatType.DefenceRate, ModifierType.Const, -3, "Block chance +3%")]
    [InlineData("", StatType.ChargeTime, ModifierType.Percent, -0.04f, "Charging speed +4%")]
    [InlineData("", StatType.CriticalDamage, ModifierType.Const, 0.08f, "Critical damage +8%")]
    [InlineData("", StatType.Range, ModifierType.Const, 1, "Range +1")]
    [InlineData("karma_gain_percent", StatType.Energy, ModifierType.Percent, 0.06f, "Karma gain +6%")]
    [InlineData(
        "extra_gold_on_gain_chance #2",
        StatType.Energy,
        ModifierType.Percent,
        0.16f,
        "16% chance of 1 extra gold per pickup +16%"
    )]
    public void What_a_stone_has_rolled(string key, StatType stat, ModifierType modifier, float value, string expected)
    {
        using GameDriver driver = GameDriver.Start("dim", language: "en");
        var option = new StoneSubOption
        {
            optionKey = key,
            statType = stat,
            modifierType = modifier,
            value = value,
        };
        // The amount always follows the name, even where the name holds a number already, as in
        // the last case.
        Assert.Equal(expected, $"{StoneUI.GetStatDisplayName(option)} {StoneWords.AmountOf(option)}");
    }

    /// <summary>
    /// Only amounts are made here, so no game has to be started for the texts. A negative percent
    /// keeps its minus: -0.1 becomes -10%.
    /// </summary>
    [Theory]
    [InlineData(StatType.Attack, ModifierType.Const, 12, "+12")]
    [InlineData(StatType.Attack, ModifierType.Percent, 0.055f, "+5.5%")]
    [InlineData(StatType.DefenceRate, ModifierType.Const, 3, "+3%")]
    [InlineData(StatType.Hp, ModifierType.Const, 1.5f, "+1.5")]
    [InlineData(StatType.Cooldown, ModifierType.Const, 0.5f, "+0.5%")]
    [InlineData(StatType.Hp, ModifierType.Percent, -0.1f, "-10%")]
    public void What_a_stone_gives_by_itself(StatType stat, ModifierType modifier, float value, string expected) =>
        Assert.Equal(
            expected,
            StoneWords.AmountOf(
                new EquipmentStat
                {
                    statType = stat,
                    modifierType = modifier,
                    value = value,
                }
            )
        );
}
