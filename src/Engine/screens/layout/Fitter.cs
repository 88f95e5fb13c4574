using System.Numerics;

namespace Engine;

/// <summary>Holds the sides of its box by what the window shows, and no longer by what its file says.</summary>
public abstract class Fitter : Component
{
    /// <summary>Distances from the sides of the room that the box lies in.</summary>
    /// <param name="back">From the canvas to that room.</param>
    internal abstract Edges Fill(in Area room, in Matrix3x2 back);
}
