/*
 * Tests how SafeAreaFitter and WindowFitter fill a box, mostly in windows larger than the 1080 by
 * 1920 canvas. Show hangs a box with its fitter into the tree; the test then sets Window or
 * SafeArea and runs a layout. Window is an area in canvas units, so a negative corner lies outside
 * the canvas, while SafeArea counts inwards from the window's edges.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class FitterTests : IDisposable
{
    readonly Game _game = new(log: new TestLog());

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// When both flags are set, topOnly wins. The last case meets both limits: a top of -100
    /// becomes 0, and the bottom ends at the canvas's height.
    /// </summary>
    [Theory]
    [InlineData(false, false, 0, 0, "10 100 20 80")]
    [InlineData(true, true, 0, 30, "0 100 0 0")]
    [InlineData(false, true, 30, 40, "0 0 0 120")]
    [InlineData(false, false, -200, 5000, "10 0 20 1920")]
    public void A_box_keeps_clear_of_the_sides_that_it_is_told(
        bool topOnly,
        bool bottomOnly,
        float extraTop,
        float extraBottom,
        string expected
    )
    {
        Box box = Show(
            new SafeAreaFitter
            {
                topOnly = topOnly,
                bottomOnly = bottomOnly,
                extraTopPadding = extraTop,
                extraBottomPadding = extraBottom,
            }
        );
        _game.Screens.SafeArea = new(10, 100, 20, 80);
        _game.Screens.Layout();
        Assert.Equal(Edges.Parse(expected, null), box.fill);
    }

    /// <summary>
    /// The panel is halved and moved off its middle, and still the box below it must reach the
    /// window's edges, without changing the panel's own size.
    /// </summary>
    [Fact]
    public void A_box_covers_the_window_wherever_it_lies()
    {
        var panel = new SceneObject("panel") { LocalScale = new(0.5f) };
        Box outer = panel.Add(new Box { at = Spot.Parse("top 0 -40", null), size = new(400, 300) }),
            dim = Show(new WindowFitter(), panel);
        panel.Add<Canvas>();
        panel.SetParent(_game.Tree.Root);
        _game.Screens.Window = new(new(-500, 0), new(2080, 1920));
        _game.Screens.Layout();
        Assert.Equal(new(-500, 0), dim.AreaOnCanvas.Least);
        Assert.Equal(new(2080, 1920), dim.AreaOnCanvas.Size);
        Assert.Equal(new(400, 300), outer.Size);
    }

    [Fact]
    public void A_notch_beside_the_canvas_takes_no_room_on_it()
    {
        Box onCanvas = Show(new SafeAreaFitter()),
            window = Show(new WindowFitter()),
            inWindow = Show(new SafeAreaFitter(), window.Object);
        // The window reaches 240 beyond the canvas on both sides. That swallows the left notch of
        // 100 and leaves 300 - 240 = 60 on the right, while the box as wide as the window needs
        // the full 100 and 300.
        _game.Screens.Window = new(new(-240, 0), new(1560, 1920));
        _game.Screens.SafeArea = new(100, 0, 300, 0);
        _game.Screens.Layout();
        Assert.Equal(new Edges(0, 0, 60, 0), onCanvas.fill);
        Assert.Equal(new Edges(100, 0, 300, 0), inWindow.fill);
    }

    [Fact]
    public void A_taller_window_belongs_to_its_screens_from_edge_to_edge()
    {
        Box screen = Show(new SafeAreaFitter());
        Box head = Within("top 0 0"),
            middle = Within("center 0 0"),
            doors = Within("bottom 0 0");
        // The window spans y from -240 to 2160. Less 100 at the top, the screen runs from -240 to
        // 2060, with its middle at 910.
        _game.Screens.Window = new(new(0, -240), new(1080, 2400));
        _game.Screens.SafeArea = new(0, 100, 0, 0);
        _game.Screens.Layout();
        Assert.Equal(
            (2060, 960 - 50, -240),
            (head.AreaOnCanvas.Most.Y, middle.AreaOnCanvas.Middle.Y, doors.AreaOnCanvas.Least.Y)
        );

        Box Within(string place) =>
            new SceneObject(place, screen.Object).Add(new Box { at = Spot.Parse(place, null), size = new(100) });
    }

    [Fact]
    public void A_wide_window_shows_a_screen_in_its_middle_and_the_wall_behind_it_up_to_the_edge()
    {
        Box screen = Show(new SafeAreaFitter()),
            wall = Show(new WindowFitter { topOnly = true }, screen.Object);
        // This window is larger on all four sides, and the screen keeps to the canvas instead of
        // growing as it does when only the height is larger. The wall is told topOnly and grows
        // just upwards, to 2560 - 320 = 2240.
        _game.Screens.Window = new(new(-1166, -320), new(3412, 2560));
        _game.Screens.Layout();
        Assert.Equal(new Area(Vector2.Zero, new(1080, 1920)), screen.AreaOnCanvas);
        Assert.Equal(new Area(Vector2.Zero, new(1080, 2240)), wall.AreaOnCanvas);
    }

    /// <summary>
    /// Without a parent the box gets a canvas of its own below the tree's root. Otherwise it relies
    /// on one further up, which may be added later, as for the panel.
    /// </summary>
    Box Show(Fitter fitter, SceneObject? around = null)
    {
        var thing = new SceneObject("box");
        Box box = thing.Add(new Box());
        if (around is null)
            thing.Add<Canvas>();
        thing.Add(fitter);
        thing.SetParent(around ?? _game.Tree.Root);
        return box;
    }
}
