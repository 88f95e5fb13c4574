using System.Numerics;
using Engine;
using Xunit;

public sealed class CameraControllerTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);
    readonly Camera _camera;
    readonly CameraController _controller;
    readonly SceneObject _target = new("Target");

    public CameraControllerTests()
    {
        (_controller, _camera) = (_ground.Find<CameraController>(), _ground.Find<Camera>());
        _camera.heightInCells = 12;
        _controller.PrepareFollowTargetImmediate(_target);
    }

    Vector2 Place => _controller.Object.Position;

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void It_follows_softly_and_arrives()
    {
        _target.Position = new(1, 0);
        _ground.Run(0.1f);
        Assert.InRange(Place.X, 0.5f, 0.8f);
        _ground.Run(1);
        Assert.InRange(Place.X, 0.999f, 1);
    }

    [Fact]
    public void In_a_pause_it_stands_still_but_shakes()
    {
        _ground.Game.Clock.Pause(this);
        _target.Position = new(1, 0);
        _controller.ShakeCamera(0.4f, 0.1f);
        _ground.Run(0.1f);
        Assert.Equal(0, Place.X);
        Assert.InRange(_camera.Shift.Length(), 0.001f, 0.15f);
        _ground.Run(0.4f);
        Assert.Equal(Vector2.Zero, _camera.Shift);
    }

    [Fact]
    public void A_fixed_place_wins_and_one_it_was_sent_to_is_kept()
    {
        _controller.SetFixedWorldPosition(new(3, 3));
        _ground.Run(0.2f);
        Assert.Equal(new(3, 3), Place);
        _controller.ClearFixedWorldPosition();
        _ground.Run(2);
        Assert.InRange(Place.X, 0, 0.01f);
        _controller.MoveToWorldPosition(new(4, 0), 0.5f);
        _ground.Run(1);
        Assert.Equal(new(4, 0), Place);
        _controller.SnapToTargetImmediate();
        Assert.Equal(Vector2.Zero, Place);
    }

    [Fact]
    public void It_comes_closer_and_goes_back()
    {
        _controller.ZoomTo(2, 0.5f);
        _ground.Run(0.25f);
        Assert.InRange(_camera.heightInCells, 8, 10);
        _ground.Run(0.3f);
        Assert.Equal(6, _camera.heightInCells);
        _controller.SetZoom(3);
        _controller.RestoreZoom(0.1f);
        _ground.Run(0.2f);
        Assert.Equal(12, _camera.heightInCells);
    }
}
