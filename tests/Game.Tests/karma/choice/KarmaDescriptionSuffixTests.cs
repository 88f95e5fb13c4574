/*
 * Checks that the duration goes in brackets on a line of its own, without a doubled line break,
 * and that empty parts add nothing.
 */
using Xunit;

public sealed class KarmaDescriptionSuffixTests
{
    [Theory]
    [InlineData("Foes' speed\r\n", "3 floors", "Foes' speed\n(3 floors)")]
    [InlineData("", "3 floors", "(3 floors)")]
    [InlineData(null, "", "")]
    public void A_curse_says_for_how_long(string? description, string duration, string text) =>
        Assert.Equal(text, KarmaDescriptionSuffix.Compose(description, duration));
}
