/*
 * Checks that a rotator turns its object with the game clock and stands still while that clock is
 * paused.
 */
using Engine;
using Xunit;

public sealed class RotatorTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void Turning_follows_game_time()
    {
        Rotator rotator = _ground.Make(new Rotator { rotationSpeed = new(0, 180, 90) });
        _ground.Run(1);
        // After one second, 180 degrees about Y show as an X scale of cos 180 = -1, and 90 about Z
        // as the plain angle.
        Assert.Equal(
            (90f, -1f, 1f),
            (
                MathF.Round(rotator.Object.LocalAngle, 2),
                MathF.Round(rotator.Object.LocalScale.X, 2),
                rotator.Object.LocalScale.Y
            )
        );
        _ground.Game.Clock.Pause(this);
        _ground.Run(1);
        _ground.Game.Clock.Release(this);
        Assert.Equal(90, rotator.Object.LocalAngle, 2);
    }
}
