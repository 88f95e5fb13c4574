using System.Numerics;
using Engine;

/// <summary>A screen on which the keys of a direction do more than lead to its buttons.</summary>
public interface ISteered
{
    /// <param name="at">What lies under the key cursor, if it is seen.</param>
    /// <returns>True when that press has done its work.</returns>
    bool Steer(Vector2 way, Touchable? at);
}
