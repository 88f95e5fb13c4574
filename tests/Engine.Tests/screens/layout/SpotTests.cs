/*
 * Checks that Spot.TryParse refuses sides that don't go together, unknown words and offsets
 * without two numbers.
 */
using Engine;
using Xunit;

public sealed class SpotTests
{
    [Theory]
    [InlineData("left-right")]
    [InlineData("top-left-bottom")]
    [InlineData("middle")]
    [InlineData("top 5")]
    [InlineData("top 5 high")]
    public void What_names_no_place_is_refused(string text) => Assert.False(Spot.TryParse(text, null, out _));
}
