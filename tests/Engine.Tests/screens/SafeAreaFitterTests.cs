/*
 * Checks which sides SafeAreaFitter keeps free in box.fill, written as left, top, right, bottom,
 * after one step of the game.
 */
using Engine;
using Xunit;

public sealed class SafeAreaFitterTests
{
    /// <summary>
    /// With both flags set topOnly wins, so the extra 30 below is dropped. The result is held
    /// within the canvas: 100 - 200 gives 0, and 80 + 5000 ends at 1920.
    /// </summary>
    [Theory]
    [InlineData(false, false, 0, 0, "10 100 20 80")]
    [InlineData(true, true, 0, 30, "0 100 0 0")]
    [InlineData(false, true, 30, 40, "0 0 0 120")]
    [InlineData(false, false, -200, 5000, "10 0 20 1920")]
    public void A_box_keeps_clear_of_the_sides_that_it_is_told(bool topOnly, bool bottomOnly, float extraTop, float extraBottom, string expected)
    {
        using var game = new Game(log: new TestLog());
        var thing = new SceneObject("bar");
        Box box = thing.Add(new Box());
        thing.Add(new SafeAreaFitter { topOnly = topOnly, bottomOnly = bottomOnly, extraTopPadding = extraTop, extraBottomPadding = extraBottom });
        game.Screens.SafeArea = new(10, 100, 20, 80);
        game.Step();
        Assert.Equal(Edges.Parse(expected, null), box.fill);
    }
}
