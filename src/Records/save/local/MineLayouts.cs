using System.Globalization;

/// <summary>
/// How often floors of the hidden mine were laid out. The server gives what a rock holds once for each key, so the
/// rocks of a floor that is laid out anew need keys of their own.
/// </summary>
public sealed class MineLayouts
{
    /// <summary>The deepest floor that ever was, from 0; -1 before the first.</summary>
    public int deepest = -1;

    /// <summary>Of the floor that lies there now; 1 for its first.</summary>
    public int number = 1;

    /// <summary>The highest number that any floor had.</summary>
    public int last = 1;

    /// <param name="isKnown">There were rocks before, whatever became of them.</param>
    public void Begin(int floor, bool isKnown)
    {
        number = floor <= deepest || isKnown ? ++last : 1;
        deepest = Math.Max(deepest, floor);
    }

    /// <summary>What a rock's key says of its place.</summary>
    public string KeyOf(int floor, int x, int y) =>
        string.Create(CultureInfo.InvariantCulture, $"f{floor}{(number > 1 ? $":l{number}" : "")}:x{x}:y{y}");
}
