using System.Numerics;
using Engine;
using Xunit;

public sealed class BoxTests
{
    [Fact]
    public void A_content_without_a_size_leaves_the_game_running()
    {
        var log = new TestLog();
        using var game = new Game(log: log);
        var screen = new SceneObject("screen");
        screen.Add<Canvas>();
        screen.Add(new Box { fill = new(0, 0, 0, 0) });
        var riddle = new SceneObject("riddle", screen);
        riddle.Add<Riddle>();
        Box box = riddle.Add(
            new Box
            {
                fitWidth = true,
                fitHeight = true,
                size = new(80, 40),
            }
        );
        for (int picture = 0; picture < 3; picture++)
            game.Screens.Layout();
        Assert.Equal(new Vector2(80, 40), box.Size);
        Assert.Contains("Riddle", Assert.Single(log.Errors), StringComparison.Ordinal);
    }

    sealed class Riddle : Component, IContent
    {
        public Vector2 Preferred(float mostWidth) => throw new InvalidOperationException("Who knows?");
    }
}
