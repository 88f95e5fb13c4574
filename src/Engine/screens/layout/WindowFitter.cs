using System.Numerics;

namespace Engine;

/// <summary>Stretches its box to the edges of the window, which lie beyond those of the canvas.</summary>
public sealed class WindowFitter : Fitter
{
    internal override Edges Fill(in Area room, in Matrix3x2 back)
    {
        Area window = Game.Screens.Window.Moved(back);
        return new(window.Least.X - room.Least.X, room.Most.Y - window.Most.Y, room.Most.X - window.Most.X, window.Least.Y - room.Least.Y);
    }
}
