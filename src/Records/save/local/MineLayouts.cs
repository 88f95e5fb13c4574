using System.Globalization;

/// <summary>
/// Numbers the layouts of floors in the hidden mine. The server pays only once for the key of a rock, so when a floor
/// is laid out anew, its rocks need new keys.
/// </summary>
public sealed class MineLayouts
{
    /// <summary>The deepest floor that was ever laid out, from 0; -1 before the first.</summary>
    public int deepest = -1;

    /// <summary>The number of the present layout; 1 if it is the first one of its floor.</summary>
    public int number = 1;

    /// <summary>The highest number that was given to any layout so far.</summary>
    public int last = 1;

    /// <param name="isKnown">There were rocks before, whatever became of them.</param>
    public void Begin(int floor, bool isKnown)
    {
        number = floor <= deepest || isKnown ? ++last : 1;
        deepest = Math.Max(deepest, floor);
    }

    /// <summary>The part of a rock's key that names its place.</summary>
    public string KeyOf(int floor, int x, int y) =>
        string.Create(CultureInfo.InvariantCulture, $"f{floor}{(number > 1 ? $":l{number}" : "")}:x{x}:y{y}");
}
