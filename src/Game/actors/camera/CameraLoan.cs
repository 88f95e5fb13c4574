using System.Numerics;
using Engine;

/// <summary>The camera of the fight, looking at something else for a while.</summary>
public sealed class CameraLoan : IDisposable
{
    readonly CameraController _controller;
    readonly Camera _camera;
    readonly Vector2 _place;
    readonly float _height,
        _shape;

    /// <param name="zoomGoal">Where a change of zoom was going, since it ends here.</param>
    internal CameraLoan(CameraController controller, Camera camera, Vector2 place, float heightInCells, float? zoomGoal)
    {
        _controller = controller;
        _camera = camera;
        _place = controller.Object.Position;
        _height = zoomGoal ?? camera.heightInCells;
        _shape = camera.leastShape;
        controller.StopZoom();
        controller.SetFixedWorldPosition(place);
        camera.heightInCells = heightInCells;
        // Without a least shape the camera forgets the room that it comes from.
        camera.leastShape = 0;
    }

    public void Dispose()
    {
        // The scene of the camera may have gone meanwhile.
        if (!_controller.IsAlive)
            return;
        _controller.ClearFixedWorldPosition();
        _controller.Object.Position = _place;
        _camera.heightInCells = _height;
        _camera.leastShape = _shape;
    }
}
