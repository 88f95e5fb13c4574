/*
 * Pins down the exact strings that equipment screens show for stats, raises, previews and effects.
 * The first tests call the static formatters of EquipmentSlotStatPreviewUtil with plain numbers
 * and need no game. The last one starts a game in English, since the sentence is looked up by its
 * key in the loaded texts.
 */
using Xunit;
using static EquipmentSlotStatPreviewUtil;

/// <summary>How numbers and sentences of equipment are written.</summary>
public sealed class EquipmentTextTests
{
    /// <summary>
    /// DefenceRate holds a fraction, so 0.05 reads as 5%, while CriticalRate already holds percent.
    /// Whole stats lose their fraction towards zero, as 105.9 and -10.5 show, unless it is only
    /// float error. Near three million floats lie 0.25 apart, so 2,999,999.8 is stored as
    /// 2,999,999.75 and must still read as 3000000.
    /// </summary>
    [Theory]
    [InlineData(0.05f, StatType.DefenceRate, ModifierType.Const, "+5.0%")]
    [InlineData(5, StatType.CriticalRate, ModifierType.Const, "+5.0%")]
    [InlineData(0.1f, StatType.Attack, ModifierType.Percent, "+10.0%")]
    [InlineData(120, StatType.Attack, ModifierType.Const, "+120")]
    [InlineData(-0.5f, StatType.CriticalDamage, ModifierType.Const, "-50.0%")]
    [InlineData(0.1f, StatType.AttackSpeed, ModifierType.Const, "+10.0%")]
    [InlineData(105.99999f, StatType.Hp, ModifierType.Const, "+106")]
    [InlineData(105.9f, StatType.Hp, ModifierType.Const, "+105")]
    [InlineData(-10.5f, StatType.Hp, ModifierType.Const, "-10")]
    [InlineData(2_999_999.8f, StatType.Hp, ModifierType.Const, "+3000000")]
    public void Fractions_read_as_percent_and_whole_numbers_stay_whole(
        float value,
        StatType stat,
        ModifierType modifier,
        string text
    ) => Assert.Equal(text, FormatSigned(value, stat, modifier));

    /// <summary>
    /// Each level adds 1% of the value: 100 at level 10 gives 100 * 1.1 = 110. There is no plus
    /// sign here, and -10.5 becomes -11, where FormatSigned gives -10.
    /// </summary>
    [Theory]
    [InlineData(100, 10, StatType.Attack, ModifierType.Const, "110")]
    [InlineData(0.1f, 10, StatType.Attack, ModifierType.Percent, "11.0%")]
    [InlineData(-10.5f, 0, StatType.Attack, ModifierType.Const, "-11")]
    [InlineData(-0.05f, 0, StatType.DefenceRate, ModifierType.Const, "-5.0%")]
    public void A_slot_adds_to_what_a_piece_gives(
        float value,
        int level,
        StatType stat,
        ModifierType modifier,
        string text
    ) => Assert.Equal(text, FormatAmplifiedValue(value, level, 0.01f, stat, modifier));

    /// <summary>
    /// Digits are added until the raise shows: 1.02 and 1.04 need two. They are cut, not rounded:
    /// 10.4 * 1.42 = 14.768 reads as 14.7. Equal levels can't differ, so 45.3 stands twice.
    /// </summary>
    [Theory]
    [InlineData(100, 1, 2, StatType.Attack, "+102 +104")]
    [InlineData(15.1f, 1, 2, StatType.Attack, "+15.4 +15.7")]
    [InlineData(1, 1, 2, StatType.CriticalRate, "+1.02% +1.04%")]
    [InlineData(15.1f, 100, 100, StatType.Attack, "+45.3 +45.3")]
    [InlineData(10.4f, 21, 22, StatType.Attack, "+14.7 +14.9")]
    [InlineData(10.4f, 22, 23, StatType.Attack, "+14.9 +15.1")]
    [InlineData(5, 1, 2, StatType.CriticalRate, "+5.1% +5.2%")]
    public void What_a_raise_adds_is_seen(float value, int level, int next, StatType stat, string text) =>
        Assert.Equal(
            text,
            FormatRaise(value, level, next, 0.02f, stat, ModifierType.Const) is var (now, then) ? $"{now} {then}" : ""
        );

    [Theory]
    [InlineData("", "-")]
    [InlineData("-", "-")]
    [InlineData("+3", "+3")]
    [InlineData("-3", "-3")]
    [InlineData("3", "+3")]
    public void A_preview_has_a_sign(string text, string signed) => Assert.Equal(signed, FormatSignedPreview(text));

    /// <summary>
    /// With too few values the sentence keeps its placeholders instead of failing. An unknown key
    /// gives the fallback, and a blank fallback gives an empty text.
    /// </summary>
    [Theory]
    [InlineData("equipment.heal", "6,2", "", "6% chance on hit to restore 2% health")]
    [InlineData("equipment.heal", "6", "", "{0}% chance on hit to restore {1}% health")]
    [InlineData("equipment.heal", "", "", "{0}% chance on hit to restore {1}% health")]
    [InlineData("no.such.key", "", "Strong", "Strong"), InlineData("", "", " ", "")]
    public void An_effect_has_its_sentence(string key, string values, string fallback, string text)
    {
        using var driver = GameDriver.Start("dim", language: "en");
        Assert.Equal(
            text,
            EquipmentSubOptionLocalizationUtil.GetDisplayText(
                new()
                {
                    localizationKey = key,
                    localizationArgs = values.Split(',', StringSplitOptions.RemoveEmptyEntries),
                    fallbackText = fallback,
                }
            )
        );
    }
}
