using System.Numerics;

namespace Engine;

/// <summary>Looks at the world. The exact place is kept, and drawing happens on whole pixels of the window.</summary>
public sealed class Camera : Component
{
    /// <summary>How much of the world is seen from top to bottom, in cells.</summary>
    public float heightInCells = 16;

    /// <summary>
    /// The view is at least this many times as wide as it is high. A window that is too narrow for that shows more of
    /// the world above and below.
    /// </summary>
    public float leastShape;

    Vector2 _window = new(CanvasFit.Width, CanvasFit.Height);

    /// <summary>Added for a moment, to shake.</summary>
    public Vector2 Shift { get; set; }

    public float UnitsPerCell =>
        CanvasFit.Height
        / heightInCells
        * (leastShape > 0 ? Math.Min(1, _window.X / (leastShape * CanvasFit.Height)) : 1);

    /// <summary>How many cells the newest picture showed.</summary>
    public Vector2 Seen => _window / UnitsPerCell;

    protected override void Enabled() => Game.Drawing.Camera = this;

    protected override void Disabled()
    {
        if (Game.Drawing.Camera == this)
            Game.Drawing.Camera = null;
    }

    /// <summary>The view for the next picture in this window, whose shape counts until the one after that.</summary>
    public View View(in CanvasFit fit)
    {
        _window = fit.Window.Size;
        float pixelsPerCell = UnitsPerCell * fit.PixelsPerUnit;
        Vector2 exact = (Object.Position + Shift) * pixelsPerCell;
        return new(new Vector2(MathF.Round(exact.X), MathF.Round(exact.Y)) / pixelsPerCell, UnitsPerCell)
        {
            Reach = fit.Window.Size / 2,
        };
    }

    public Vector2 ToCanvas(Vector2 world) => CanvasFit.Middle + (world - Object.Position) * UnitsPerCell;

    public Vector2 ToWorld(Vector2 canvas) => Object.Position + (canvas - CanvasFit.Middle) / UnitsPerCell;
}
