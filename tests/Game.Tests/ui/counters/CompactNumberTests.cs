/*
 * Checks the short form of counts: digits with separators below 10,000, then K, and M from ten
 * million on, with the sign kept.
 */
using Xunit;

public sealed class CompactNumberTests
{
    /// <summary>
    /// The unit is chosen before rounding, so 9,999,999 becomes 10000K and not 10M.
    /// </summary>
    [Theory]
    [InlineData(9_999, "9,999")]
    [InlineData(-1234, "-1,234")]
    [InlineData(10_000, "10K")]
    [InlineData(12_345, "12.3K")]
    [InlineData(12_350, "12.4K")]
    [InlineData(1_250_000, "1250K")]
    [InlineData(9_999_999, "10000K")]
    [InlineData(10_000_000, "10M")]
    [InlineData(-15_000, "-15K")]
    [InlineData(int.MinValue, "-2147.5M")]
    public void Counters_round_what_they_shorten(int value, string shown) =>
        Assert.Equal(shown, AnimatedCurrencyDisplay.FormatCompactNumber(value));
}
