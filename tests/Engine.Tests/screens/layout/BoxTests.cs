/*
 * Tests how a box gets its size and place: from its sides, from a spot, from a layout above it or
 * from content that it fits. Each test builds boxes below Root, runs a layout and compares Size or
 * AreaOnCanvas. The canvas measures 1080 by 1920, with y counted upwards from its lower edge.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class BoxTests : ScreenGame
{
    /// <summary>
    /// A dash leaves a side free. Two opposite sides give the length: 1080 - 24 - 24 = 1032. One
    /// side alone takes it from size: held at the top, a height of 200 starts at y = 1720. With no
    /// side held the spot decides: bottom 0 48 centres a width of 520 at x = 280.
    /// </summary>
    [Theory]
    [InlineData("24 160 24 300", "center", 0, 0, 24, 300, 1032, 1460)]
    [InlineData("0 0 0 -", "center", 0, 200, 0, 1720, 1080, 200)]
    [InlineData("- - 24 40", "center", 100, 50, 956, 40, 100, 50)]
    [InlineData("- - - -", "bottom 0 48", 520, 120, 280, 48, 520, 120)]
    [InlineData("- - - -", "top-right -24 -24", 100, 100, 956, 1796, 100, 100)]
    public void Boxes_are_held_by_sides_or_by_a_spot(
        string fill,
        string at,
        float width,
        float height,
        float x,
        float y,
        float wide,
        float high
    )
    {
        Box box = Make(
            "box",
            new Box
            {
                fill = Edges.Parse(fill, null),
                at = Spot.Parse(at, null),
                size = new(width, height),
            }
        );
        Game.Screens.Layout();
        Assert.Equal(new Area(new(x, y), new(wide, high)), box.AreaOnCanvas);
    }

    [Fact]
    public void A_column_grows_with_its_rows_and_can_be_switched_off()
    {
        Box list = Make("list", new Box { fill = Edges.Parse("0 0 0 -", null), fitHeight = true });
        LineLayout column = list.Object.Add(
            new LineLayout
            {
                vertical = true,
                spacing = new(0, 10),
                stretchBreadth = true,
                padding = Edges.Parse("5", null),
            }
        );
        Box[] rows =
        [
            .. Enumerable.Range(0, 3).Select(i => Make("row" + i, new Box { size = new(50, 100) }, list.Object)),
        ];
        // Laying out one row must also settle the list above it, whose height is read next: 3 *
        // 100 + 2 * 10 + 2 * 5 = 330.
        rows[1].LayoutNow();
        Assert.Equal(new Vector2(1080, 330), list.Size);
        Assert.Equal(new Area(new(5, 1920 - 5 - 210), new(1070, 100)), rows[1].AreaOnCanvas);
        rows[0].Object.IsOn = false;
        // Place orders siblings, so the last row now comes first. The row that is off takes
        // neither room nor spacing: 2 * 100 + 10 + 2 * 5 = 220.
        rows[2].Object.Place = 0;
        Game.Screens.Layout();
        Assert.Equal(220, list.Size.Y);
        Assert.True(rows[2].AreaOnCanvas.Least.Y > rows[1].AreaOnCanvas.Least.Y);
        // Stretching must not overwrite the row's own width, which returns once the column is off.
        column.IsOn = false;
        Game.Screens.Layout();
        Assert.Equal(50, rows[1].Size.X);
    }

    /// <summary>
    /// A row of two fills 210 + 10 + 210 = 430; a cell alone in the last row gets all of that.
    /// </summary>
    [Theory]
    [InlineData(1, "430")]
    [InlineData(2, "210 210")]
    [InlineData(3, "210 210 430")]
    public void The_last_row_of_a_grid_can_be_shared_by_those_in_it(int cells, string widths)
    {
        Box grid = Make("grid", new Box { size = new(430, 0), fitHeight = true });
        grid.Object.Add(
            new GridLayout
            {
                cell = new(210, 50),
                spacing = new(10, 10),
                columns = 2,
                fillsLastRow = true,
            }
        );
        Box[] all = [.. Enumerable.Range(0, cells).Select(i => Make("cell" + i, new Box(), grid.Object))];
        Game.Screens.Layout();
        Assert.Equal(widths, string.Join(' ', all.Select(static cell => cell.Size.X)));
    }

    [Fact]
    public void Who_can_not_say_how_large_it_is_keeps_its_own_size()
    {
        Box box = Make(
            "riddle",
            new Box
            {
                fitWidth = true,
                fitHeight = true,
                size = new(80, 40),
            }
        );
        box.Object.Add<Riddle>();
        // Three layouts, yet a single error below: content that fails is reported once, not each
        // time it is asked.
        for (int picture = 0; picture < 3; picture++)
            Game.Screens.Layout();
        Assert.Equal(new Vector2(80, 40), box.Size);
        Assert.Contains("Riddle", Assert.Single(((TestLog)Game.LogTarget).Errors), StringComparison.Ordinal);
    }

    sealed class Riddle : Component, IContent
    {
        public Vector2 Preferred(float mostWidth) => throw new InvalidOperationException("Who knows?");
    }
}
