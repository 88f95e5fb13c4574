/*
 * Holds a range of numbers, read from content text by TryParse and turned into single values by
 * Pick.
 */
using System.Globalization;

namespace Engine;

/// <summary>Anything between two numbers: "0.5 1.5", or one number for both.</summary>
public readonly record struct Span(float Least, float Most) : IParsable<Span>
{
    /// <summary>
    /// Equal ends use up no chance, so later picks of a seeded one stay the same.
    /// </summary>
    public float Pick(IChance chance) => Least == Most ? Least : chance.Between(Least, Most);

    public static Span Parse(string text, IFormatProvider? provider) =>
        TryParse(text, provider, out Span span)
            ? span
            : throw new FormatException($"\"{text}\" is neither a number nor two such as \"0.5 1.5\".");

    public static bool TryParse(string? text, IFormatProvider? provider, out Span span)
    {
        span = default;
        string[] parts = (text ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries);
        CultureInfo culture = CultureInfo.InvariantCulture;
        // One number is both first and last part: "2" gives 2 to 2. The order isn't checked, and
        // provider is ignored, so decimals need a point.
        if (
            parts.Length is 0 or > 2
            || !float.TryParse(parts[0], NumberStyles.Float, culture, out float least)
            || !float.TryParse(parts[^1], NumberStyles.Float, culture, out float most)
        )
            return false;
        span = new(least, most);
        return true;
    }
}
