using System.Numerics;
using Engine;

/// <summary>
/// Shows a room as a whole and without darkness. Afterwards camera and light are as they were before.
/// </summary>
sealed class WholeRoomView
{
    const float HiddenRows = 3.4f,
        Beside = 0.3f;

    CameraController? _eye;
    Color? _dark;

    public bool IsOn => _eye is not null;

    /// <param name="mostWider">
    /// How many times as far away as usual the camera may go. It goes no further than the room needs.
    /// </param>
    public void Show(CameraController eye, float mostWider, bool isLit)
    {
        Camera camera = eye.Object.Need<Camera>();
        if (_eye is null)
        {
            _eye = eye;
            eye.WholeRoomHeight = eye.OriginalHeight;
        }
        // Looked at in each step, since the window may get another shape, and the next room has another size. A player
        // who has zoomed in keeps his own view.
        if (camera.heightInCells == eye.WholeRoomHeight)
        {
            float times = Math.Max(1, Math.Min(TimesNeeded(eye, camera), mostWider));
            eye.WholeRoomHeight = camera.heightInCells = eye.OriginalHeight * times;
        }
        if (!isLit)
            PutBackDark();
        // Also looked at in each step, since a new room still changes the darkness for a moment.
        else if (eye.Game.Drawing.Dark != Color.White)
        {
            _dark = eye.Game.Drawing.Dark;
            eye.Game.Drawing.Dark = Color.White;
        }
    }

    public void End()
    {
        if (_eye is null)
            return;
        if (_eye.IsAlive)
        {
            _eye.WholeRoomHeight = null;
            _eye.SetZoom(1);
        }
        PutBackDark();
        _eye = null;
    }

    /// <summary>How many times as far away as usual the whole room is seen.</summary>
    static float TimesNeeded(CameraController eye, Camera camera)
    {
        if (eye.Stage is not { } room)
            return 1;
        Vector2 usual = camera.Seen * (eye.OriginalHeight / camera.heightInCells);
        return Math.Max((room.Size.X + Beside) / usual.X, (room.Size.Y + HiddenRows) / usual.Y);
    }

    /// <summary>Leaves the darkness alone that the next room may have brought meanwhile.</summary>
    void PutBackDark()
    {
        if (_dark is { } dark && Game.Current.Drawing.Dark == Color.White)
            Game.Current.Drawing.Dark = dark;
        _dark = null;
    }
}
