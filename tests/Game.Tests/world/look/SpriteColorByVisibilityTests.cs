/*
 * Checks how a sprite's tint follows the darkness of the drawing step by step, and how a puzzle
 * room lifts that darkness. One test walks through both states in order, so the later checks start
 * from the tint and camera height left by the earlier ones.
 */
using Engine;
using Xunit;

public sealed class SpriteColorByVisibilityTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void A_thing_takes_the_colour_of_the_light_step_by_step()
    {
        _ground.Game.Drawing.Dark = new(0.5f, 0.5f, 0.5f);
        var sprite = new Sprite { tint = new(1, 1, 1, 0.3f) };
        var wall = new SightBlocker();
        // At half the step rate each step covers half of what is left. Red goes 1, 0.75, 0.625
        // towards 0.5; blue goes 1, 0.875, 0.8125 towards 0.75, because the shadow colour lifts
        // it.
        _ground.Make(
            new SpriteColorByVisibility { transitionSpeed = Clock.StepsPerSecond / 2f, shadowColor = new(0, 0, 0.5f) },
            sprite,
            wall
        );
        _ground.Game.Step();
        _ground.Game.Step();
        // Half of the way from 1 to 0.5, then half of what is left.
        Near(new(0.625f, 0.625f, 0.8125f, 0.3f), sprite.tint);
        Assert.False(wall.IsActive);

        // A puzzle is seen as a whole.
        (GameManager game, float height) = (_ground.Manager<GameManager>(), _ground.Find<Camera>().heightInCells);
        game.SetState(GameManager.GameState.InRun);
        SaveLoadDataManager.Instance.Progress.gameMode = GameModeType.Sokoban;
        game.CurrentRoom = _ground.MakeRoom(RoomType.Sokoban);
        _ground.Game.Step();
        _ground.Game.Step();
        // Halving would have brought red just to 0.90625 after two steps, so full white shows a
        // jump.
        Near(new(1, 1, 1, 0.3f), sprite.tint);
        Assert.Equal(Color.White, _ground.Game.Drawing.Dark);
        game.CurrentRoom = null;
        _ground.Game.Step();
        Assert.Equal(
            (new Color(0.5f, 0.5f, 0.5f), height),
            (_ground.Game.Drawing.Dark, _ground.Find<Camera>().heightInCells)
        );
    }

    static void Near(Color expected, Color found)
    {
        foreach (
            (float a, float b) in new[]
            {
                (expected.R, found.R),
                (expected.G, found.G),
                (expected.B, found.B),
                (expected.A, found.A),
            }
        )
            Assert.Equal(a, b, 4);
    }
}
