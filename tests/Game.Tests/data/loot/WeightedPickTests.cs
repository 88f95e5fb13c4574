using Xunit;

public sealed class WeightedPickTests
{
    /// <param name="number">The last one is so close to 1 that rounding makes it the sum of all weights.</param>
    [Theory]
    [InlineData(0)]
    [InlineData(1 - 1e-10)]
    public void What_weighs_nothing_is_never_drawn(double number)
    {
        string[] from = ["light as air", "heavy", "light as a feather"];
        Assert.Equal("heavy", new FixedChance(number).TryPickByWeight(from, static one => one == "heavy" ? 1 : 0));
    }
}
