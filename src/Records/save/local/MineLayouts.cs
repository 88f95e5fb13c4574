using System.Globalization;
using System.Security.Cryptography;

/// <summary>
/// Tells the layouts of floors in the hidden mine apart. The server pays only once for the key of a rock. So when a
/// floor is laid out anew, here or on another device, its rocks need new keys.
/// </summary>
public sealed class MineLayouts
{
    /// <summary>Below it lie the numbers that earlier versions have given, one after the other.</summary>
    const int Least = 1_000_000;

    /// <summary>The deepest floor that was ever laid out, from 0; -1 before the first.</summary>
    public int deepest = -1;

    /// <summary>
    /// The number of the present layout; 1 if no other can be known for its floor. It is a random one otherwise, since
    /// two devices would count alike.
    /// </summary>
    public int number = 1;

    /// <summary>It changes nothing any more. Earlier versions have counted the layouts by it.</summary>
    public int last = 1;

    /// <param name="isKnown">There may have been rocks before, whatever became of them.</param>
    public void Begin(int floor, bool isKnown)
    {
        number = floor <= deepest || isKnown ? RandomNumberGenerator.GetInt32(Least, int.MaxValue) : 1;
        deepest = Math.Max(deepest, floor);
    }

    /// <summary>The part of a rock's key that names its place.</summary>
    public string KeyOf(int floor, int x, int y) =>
        string.Create(CultureInfo.InvariantCulture, $"f{floor}{(number > 1 ? $":l{number}" : "")}:x{x}:y{y}");
}
