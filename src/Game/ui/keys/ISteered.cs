using System.Numerics;
using Engine;

/// <summary>A screen that uses the arrow keys for something else than leading the frame to its buttons.</summary>
public interface ISteered
{
    /// <summary>Called when a key of a direction is pressed.</summary>
    /// <param name="at">The element to which keys have led the frame, if any.</param>
    /// <returns>True when the screen has used the press.</returns>
    bool Steer(Vector2 way, Touchable? at);
}
