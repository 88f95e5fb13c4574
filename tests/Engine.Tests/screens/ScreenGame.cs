/*
 * Gives screen tests a running Game and a canvas object, Root, under which they make boxes by
 * name. xUnit creates a new instance for each test case, so no case sees the objects or Calls of
 * another, and Dispose ends its game. Clicks on buttons from MakeButton land in Calls.
 */
using Engine;

/// <summary>One canvas without a window, and what is made and pressed on it.</summary>
public abstract class ScreenGame : IDisposable
{
    protected ScreenGame()
    {
        Root.Add(new Box { fill = Edges.Parse("0", null) });
        Root.Add<Canvas>();
    }

    protected Game Game { get; } = new(log: new TestLog());
    protected SceneObject Root { get; } = new("canvas");

    /// <summary>What was clicked, and whatever else a test notes.</summary>
    protected List<string> Calls { get; } = [];

    public void Dispose()
    {
        Game.Dispose();
        GC.SuppressFinalize(this);
    }

    protected Box Make(string name, Box box, SceneObject? below = null) =>
        new SceneObject(name, below ?? Root).Add(box);

    protected Button MakeButton(string name, string at, SceneObject? below = null)
    {
        Button button = Make(name, new Box { at = Spot.Parse(at, null), size = new(200, 100) }, below)
            .Object.Add<Button>();
        button.Clicked += () => Calls.Add(name);
        return button;
    }

    /// <summary>
    /// Lays out first, so that the press meets the boxes where they stand now.
    /// </summary>
    protected void Tap(float x, float y)
    {
        Game.Screens.Layout();
        Game.Screens.Down(0, new(x, y));
        Game.Screens.Up(0, new(x, y));
    }
}
