using Xunit;

public sealed class CardChanceTests
{
    /// <summary>Another number would change what the cards of runs in progress give.</summary>
    [Theory]
    [InlineData("abc", 781_547)]
    [InlineData("abd", 781_548)]
    [InlineData(null, 23)]
    public void A_text_always_gives_the_same_number(string? text, int number) =>
        Assert.Equal(number, CardChance.StablePositiveHash(text));
}
