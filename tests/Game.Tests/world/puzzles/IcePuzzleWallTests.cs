/*
 * Puts one ice fence at (4, 4) and asks whether a move between its cell and a neighbour is
 * allowed, in both directions.
 */
using Xunit;

public sealed class IcePuzzleWallTests
{
    [Theory]
    [InlineData(WallType.U_OpenDown, 0, -1, true)]
    [InlineData(WallType.U_OpenDown, 0, 1, false)]
    [InlineData(WallType.U_OpenDown, 1, -1, false)]
    [InlineData(WallType.L_DownLeft, 1, 1, true)]
    [InlineData(WallType.L_DownLeft, -1, 0, false)]
    public void It_closes_its_edges_from_both_sides(WallType edges, int x, int y, bool isOpen)
    {
        using GameDriver driver = GameDriver.Start();
        IcePuzzleWall wall = driver.Put<IcePuzzleWall>("ice-fence", 4, 4, fence => fence.wallType = edges);
        Grid inside = driver[4, 4],
            outside = driver[4 + x, 4 + y];
        Assert.Equal((isOpen, isOpen), (wall.AllowsMove(inside, outside), wall.AllowsMove(outside, inside)));
        // The wall has no say over a move between two other cells, nor over one that stays in its
        // own.
        Assert.Equal((true, true), (wall.AllowsMove(driver[1, 1], driver[1, 2]), wall.AllowsMove(inside, inside)));
    }
}
