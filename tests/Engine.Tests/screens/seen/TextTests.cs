using Engine;
using Xunit;

public sealed class TextTests : ScreenGame
{
    /// <summary>
    /// As when it leaves the whole monitor: the same part of the canvas is seen, with smaller letters.
    /// </summary>
    [Fact]
    public void Letters_can_still_be_read_when_the_window_shrinks_in_both_directions()
    {
        var surface = new TestSurface(1080, 1920);
        Game.Add(new Letters(new Fonts(Path.Combine(ContentFolder.Find(), "fonts")), surface));
        Text text = Make("text", new Box { size = new(600, 100) }).Object.Add<Text>();
        text.style = new TextStyle
        {
            look = new() { size = 20, wraps = false },
        };
        text.Value = "Gardener";
        Game.Screens.Layout();
        Assert.Equal(20, text.LetterSize);
        surface.Fit = new(270, 480);
        Assert.Equal(56, text.LetterSize);
    }
}
