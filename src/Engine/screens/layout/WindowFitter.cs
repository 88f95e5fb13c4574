using System.Numerics;

namespace Engine;

/// <summary>Stretches its box to the edges of the window, which lie beyond those of the canvas.</summary>
public sealed class WindowFitter : Fitter
{
    /// <summary>Reaches only to the upper edge, for a wall behind a screen with room above it.</summary>
    public bool topOnly;

    internal override Edges Fill(in Area room, in Matrix3x2 back)
    {
        Area window = Game.Screens.Window.Moved(back);
        float top = room.Most.Y - window.Most.Y;
        return topOnly
            ? new(0, top, 0, 0)
            : new(window.Least.X - room.Least.X, top, room.Most.X - window.Most.X, window.Least.Y - room.Least.Y);
    }
}
