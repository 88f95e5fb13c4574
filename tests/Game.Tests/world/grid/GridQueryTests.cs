/*
 * Pins what the grid queries return on a 5 by 5 floor: which cells belong to a shape, in which
 * order they come, who stands on them and what can be seen from where. Cells are turned into
 * two-digit names, x before y, so that a whole result can be compared as one string. Order is part
 * of the contract here, so a query that returns the right cells in another order fails.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class GridQueryTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);

    public void Dispose() => _ground.Dispose();

    [Theory]
    [InlineData("cross", 0, 2, 2, "02 03 01 12 04 00 22")]
    [InlineData("cross", 2, 2, 0, "22")]
    [InlineData("x", 0, 0, 2, "00 11 22")]
    [InlineData("star", 2, 2, 1, "22 23 21 12 32 33 31 13 11")]
    [InlineData("row", 1, 0, 2, "10 00 20 30")]
    [InlineData("column", 1, 1, 1, "11 12 10")]
    [InlineData("matrix", 0, 0, 2, "00 01 10 11")]
    [InlineData("matrix", 2, 2, 1, "22")]
    [InlineData("matrix", 2, 2, 0, "")]
    public void Shapes_list_their_cells_in_order(string shape, int x, int y, int size, string cells)
    {
        Grid center = _ground[x, y];
        // A cross goes outward ring by ring, up and down before the sides, and skips cells off the
        // floor: from 02 come 03 01 12, then 04 00 22. A star adds the diagonals after the
        // straight cells of its ring. The size of a matrix counts the center as 1, so 2 gives 00
        // 01 10 11 from the corner and 0 gives nothing.
        Assert.Equal(
            cells,
            Names(
                shape switch
                {
                    "cross" => GridQuery.GetCrossGrids(center, size),
                    "x" => GridQuery.GetXGrids(center, size),
                    "star" => GridQuery.GetStarGrids(center, size),
                    "row" => GridQuery.GetRowGrids(center, size),
                    "column" => GridQuery.GetColGrids(center, size),
                    _ => GridQuery.GetMatrixGrids(center, size),
                }
            )
        );
    }

    [Fact]
    public void Lines_end_at_the_edge_and_filters_keep_the_order()
    {
        // A line leaves out its start and stops at the edge, here after two of five steps; a
        // diagonal direction yields no cells.
        Assert.Equal("32 42", Names(GridQuery.GetLineGrids(_ground[2, 2], Direction.Right, 5)));
        Assert.Empty(GridQuery.GetLineGrids(_ground[2, 2], Direction.UpLeft, 5));
        Assert.Equal("23 21", Names(GridQuery.GetCrossGrids(_ground[2, 2], 1, cell => cell.x == 2 && cell.y != 2)));
        Assert.Empty(GridQuery.GetCrossGrids(null, 3));
    }

    [Fact]
    public void Who_stands_on_two_cells_is_found_twice()
    {
        Dummy wide = _ground.Put(new Dummy(), 1, 2),
            small = _ground.Put(new Dummy(), 4, 2);
        // Enters the same character on a second cell while 12 keeps it too, which is how one body
        // comes to cover two cells.
        _ground[2, 2].GridEntity = wide;
        Assert.Equal([wide, wide, small], GridQuery.GetRowCharacters(_ground[2, 2], 2));
        // The filter sees characters, not cells, so both finds of the wide one drop out.
        Assert.Equal([small], GridQuery.GetLineCharacters(_ground[0, 2], Direction.Right, 4, who => who != wide));
    }

    [Theory]
    [InlineData(Direction.Left, "12", "12")]
    [InlineData(Direction.Right, "32", "32")]
    [InlineData(Direction.Down, "21", "21")]
    [InlineData(Direction.UpRight, null, "23")]
    public void Ahead_depends_on_the_facing(Direction facing, string? strict, string lenient)
    {
        Vector2Int ahead = new(0, 1);
        // The offset (0, 1) means one step ahead, so facing left turns it into 12. For a diagonal
        // facing the strict query gives null, while the lenient one treats up-right like up and
        // gives 23.
        Assert.Equal(strict, NameOf(GridQuery.GetLocalDirectionalGrid(_ground[2, 2], ahead, facing)));
        Assert.Equal(lenient, NameOf(GridQuery.GetGridFromLocalOffset(_ground[2, 2], facing, ahead)));
    }

    [Fact]
    public void The_nearest_free_cell_is_found_behind_walls()
    {
        // Radius 0 looks at the start cell alone, which is free here.
        Assert.Same(_ground[2, 2], GridQuery.GetAvailableGridAround(_ground[2, 2], 0));
        // All cells nearer than three steps are taken.
        foreach (Grid cell in GridQuery.GetMatrixGrids(_ground[0, 0], 3))
            if (cell.x + cell.y < 3)
                _ground.Put(new GridFeature(), cell.x, cell.y);
        // Distance is counted in steps, x plus y: 22 is free but four steps away, so radius 2
        // finds nothing. At three steps 03, 12, 21 and 30 are free; 03 comes first, and the filter
        // leaves 30.
        Assert.Null(GridQuery.GetAvailableGridAround(_ground[0, 0], 2));
        Assert.Equal("03", NameOf(GridQuery.GetAvailableGridAround(_ground[0, 0], 3)));
        Assert.Equal("30", NameOf(GridQuery.GetAvailableGridAround(_ground[0, 0], 3, cell => cell.y == 0)));
    }

    [Theory]
    [InlineData(0, 2, 4, 2, false)] // Right through the wall.
    [InlineData(0, 1, 4, 1, true)]
    [InlineData(1, 2, 2, 3, false)] // Only its corner is in the way.
    [InlineData(0, 2, 2, 2, true)] // The wall itself is seen.
    [InlineData(2, 2, 4, 2, true)]
    [InlineData(2, 2, 2, 2, true)]
    public void Walls_and_their_corners_hide_what_is_behind(int fromX, int fromY, int toX, int toY, bool isSeen)
    {
        GridFeature wall = _ground.Put(new GridFeature(), 2, 2);
        wall.Object.Position = new(2, 2);
        // Sight is blocked by a component on a child of the wall's object, not by the wall as a
        // grid feature.
        new SceneObject("shadow", wall.Object).Add<SightBlocker>();
        Assert.Equal(isSeen, GridQuery.HasLineOfSight(_ground[fromX, fromY], _ground[toX, toY]));
        // Sight must be mutual, so each case is also asked backwards.
        Assert.Equal(isSeen, GridQuery.HasLineOfSight(_ground[toX, toY], _ground[fromX, fromY]));
        Assert.False(GridQuery.HasLineOfSight(_ground[fromX, fromY], null));
    }

    [Fact]
    public void Nearness_has_three_shapes()
    {
        Grid center = _ground[0, 0];
        // Only the entry at index 2 of eight is set, and it opens the up-right diagonal.
        int[] upRight = [0, 0, 1, 0, 0, 0, 0, 0];
        Assert.Equal(
            "00 01 02 10 20",
            Names(GridQuery.GetMatrixGrids(center, 5, cell => ObjectRangeDetector.Plus(center, cell, 2)))
        );
        // Range 1 of the circle takes in the diagonal neighbour 11, which the plus above leaves
        // out even at range 2.
        Assert.Equal(
            "00 01 10 11",
            Names(GridQuery.GetMatrixGrids(center, 5, cell => ObjectRangeDetector.Circle(center, cell, 1)))
        );
        Assert.Equal(
            "00 11 22 33",
            Names(GridQuery.GetMatrixGrids(center, 5, cell => ObjectRangeDetector.Custom(center, cell, 3, upRight)))
        );
        // Range 0 does not even include the center, and a custom pattern of seven entries instead
        // of eight matches nothing.
        Assert.False(
            ObjectRangeDetector.Plus(center, center, 0)
                || ObjectRangeDetector.Circle(center, center, 0)
                || ObjectRangeDetector.Custom(center, center, 3, new int[7])
        );
    }

    static string Names(IEnumerable<Grid> cells) => string.Join(' ', cells.Select(NameOf));

    static string? NameOf(Grid? cell) => cell is null ? null : $"{cell.x}{cell.y}";
}
