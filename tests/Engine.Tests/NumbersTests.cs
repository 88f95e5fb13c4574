/*
 * Checks closeness in both orders of the two numbers, as it must be symmetric: half a unit is
 * nothing at a million, 0.00001 is too much at one, and NaN isn't even close to itself.
 */
using Engine;
using Xunit;

public sealed class NumbersTests
{
    [Theory]
    [InlineData(0.1f + 0.2f, 0.3f, true)]
    [InlineData(1_000_000, 1_000_000.5f, true)]
    [InlineData(1_000_000, 1_000_002, false)]
    [InlineData(1, 1.00001f, false)]
    [InlineData(0, 7 * float.Epsilon, true)]
    [InlineData(0, 8 * float.Epsilon, false)]
    [InlineData(0, 1e-7f, false)]
    [InlineData(float.NaN, float.NaN, false)]
    public void Close_numbers_count_as_equal(float a, float b, bool areClose) => Assert.Equal((areClose, areClose), (Numbers.AreClose(a, b), Numbers.AreClose(b, a)));
}
