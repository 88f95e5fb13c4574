/*
 * Checks the window of ranks in the scrolling list: within 50 places of the player, but not above
 * rank 4, with a gap only from rank 55 on.
 */
using Xunit;

public sealed class LeaderboardLayoutTests
{
    [Theory]
    [InlineData(0, 4, 104, false)]
    [InlineData(2, 4, 52, false)]
    [InlineData(54, 4, 104, false)]
    [InlineData(55, 5, 105, true)]
    public void The_list_begins_below_the_steps(int rank, int first, int last, bool hasGap)
    {
        LeaderboardLayout.ComputeScrollRankWindow(rank, 50, out int start, out int end, out bool gap);
        Assert.Equal((first, last, hasGap), (start, end, gap));
    }
}
