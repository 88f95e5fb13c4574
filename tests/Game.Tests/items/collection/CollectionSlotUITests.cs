/*
 * Pins the short form of counts: below zero reads 0, five digits stay whole, and 999,950 rounds up
 * to 1000K.
 */
using Xunit;

public sealed class CollectionSlotUITests
{
    [Theory]
    [InlineData(-5, "0")]
    [InlineData(99_999, "99,999")]
    [InlineData(100_000, "100K")]
    [InlineData(123_456, "123.5K")]
    [InlineData(999_950, "1000K")]
    [InlineData(1_250_000, "1.3M")]
    public void Large_numbers_are_written_short(int count, string written) =>
        Assert.Equal(written, CollectionSlotUI.FormatQuantity(count));
}
