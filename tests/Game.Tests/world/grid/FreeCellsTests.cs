/*
 * Checks that free cells come nearest first, with straight neighbours before diagonal ones.
 */
using Xunit;

public sealed class FreeCellsTests
{
    [Fact]
    public void What_bursts_out_lies_near_and_within_reach()
    {
        using var driver = GameDriver.Start("ground");
        Grid middle = driver[4, 4];
        Assert.Equal(
            ["4,5", "5,4", "4,3", "3,4", "5,5", "5,3", "3,3", "3,5"],
            FreeCells.Around(middle, 8).Select(cell => $"{cell.x},{cell.y}")
        );
        for (int x = 3; x <= 5; x++)
        for (int y = 3; y <= 5; y++)
            if ((x, y) is not ((4, 4) or (4, 5)))
                driver.Put(new GridFeature(), x, y);
        // Only 4,5 is left in the inner ring, so the other three come from the row behind it and
        // each touches 4,5.
        Assert.Equal(["4,5", "4,6", "5,6", "3,6"], FreeCells.Around(middle, 4).Select(cell => $"{cell.x},{cell.y}"));
    }
}
