using Engine;

/// <summary>
/// Shows a room as a whole and without darkness. Afterwards camera and light are as they were before.
/// </summary>
sealed class WholeRoomView
{
    const float HiddenRows = 3.4f,
        Beside = 0.3f;

    Camera? _camera;
    float _height;
    Color? _dark;

    public bool IsOn => _camera is not null;

    /// <param name="mostWider">How many times as far away as usual, and no further than the room needs.</param>
    public void Show(CameraController eye, float mostWider, bool isLit)
    {
        if (_camera is null)
        {
            Camera camera = _camera = eye.Object.Need<Camera>();
            _height = camera.heightInCells;
            float needed = eye.Stage is { } room
                ? Math.Max((room.Size.X + Beside) / camera.Seen.X, (room.Size.Y + HiddenRows) / camera.Seen.Y)
                : 1;
            camera.heightInCells = _height * Math.Clamp(needed, 1, Math.Max(1, mostWider));
        }
        if (!isLit)
            PutBackDark();
        // A room that was entered just now still lets its own light rise.
        else if (eye.Game.Drawing.Dark != Color.White)
        {
            _dark = eye.Game.Drawing.Dark;
            eye.Game.Drawing.Dark = Color.White;
        }
    }

    public void End()
    {
        if (_camera is null)
            return;
        if (_camera.IsAlive)
            _camera.heightInCells = _height;
        PutBackDark();
        _camera = null;
    }

    /// <summary>Leaves the darkness alone that the next room may have brought meanwhile.</summary>
    void PutBackDark()
    {
        if (_dark is { } dark && Game.Current.Drawing.Dark == Color.White)
            Game.Current.Drawing.Dark = dark;
        _dark = null;
    }
}
