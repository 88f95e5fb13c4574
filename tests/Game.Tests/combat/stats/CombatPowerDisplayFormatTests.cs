/*
 * Pins the short text of a combat power and of its gain, both made from one number: negatives show
 * as zero, 99,999 is still written out, and from the k and M rows on one rounded decimal is kept.
 */
using Xunit;

public sealed class CombatPowerDisplayFormatTests
{
    [Theory]
    [InlineData(-1, "0", "+0")]
    [InlineData(99_999, "99,999", "+99,999")]
    [InlineData(123_450, "123.5k", "+123.5k")]
    [InlineData(999_999, "1000k", "+1000k")]
    [InlineData(1_000_000, "1M", "+1M")]
    [InlineData(1_250_000, "1.3M", "+1.3M")]
    public void Combat_power_is_short(int power, string text, string gain) =>
        Assert.Equal(
            (text, gain),
            (CombatPowerDisplayFormat.Format(power), CombatPowerDisplayFormat.FormatDelta(power))
        );
}
