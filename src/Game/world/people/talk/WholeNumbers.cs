/*
 * Reads a range from text and tests numbers against it, with both ends included.
 */
using System.Globalization;

/// <summary>Some whole numbers in a row, written as "3", "3-5" or "3+".</summary>
public readonly record struct WholeNumbers(int Least, int Most)
{
    public bool Contain(int number) => number >= Least && number <= Most;

    public static WholeNumbers Parse(string text)
    {
        string[] ends = text.TrimEnd('+').Split('-');
        // A single number is both first and last piece, so "3" gives 3 to 3.
        if (ends.Length > 2 || !TryRead(ends[0], out int least) || !TryRead(ends[^1], out int most) || most < least)
            throw new FormatException($"\"{text}\" should be such as \"3\", \"3-5\" or \"3+\"");
        return new(least, text.EndsWith('+') ? int.MaxValue : most);
    }

    /// <summary>
    /// Accepts digits only, without signs or spaces.
    /// </summary>
    static bool TryRead(string text, out int number) =>
        int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out number);
}
