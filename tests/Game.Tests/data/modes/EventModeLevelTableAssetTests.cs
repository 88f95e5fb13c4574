/*
 * Checks that GetRow falls back to the row with the lowest level, not the nearest, when the asked
 * level has none.
 */
using Xunit;

public sealed class EventModeLevelTableAssetTests
{
    [Fact]
    public void A_missing_level_is_played_as_the_lowest()
    {
        EventModeLevelRow low = new() { level = 3 };
        Assert.Same(
            low,
            new EventModeLevelTableAsset { rows = [new() { level = 5 }, low, new() { level = 9 }] }.GetRow(7)
        );
        Assert.Null(new EventModeLevelTableAsset().GetRow(1));
    }
}
