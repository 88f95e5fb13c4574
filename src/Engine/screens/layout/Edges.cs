/*
 * Reads four side distances from text and carries them as numbers, with NaN for a free side. Box
 * tests for NaN to see which sides hold it, and layouts add the same type up as padding. The
 * default value is therefore four zeros, which holds all sides, and not the same as Free.
 */
using System.Globalization;

namespace Engine;

/// <summary>
/// Distances from the left, top, right and lower side: "24 160 24 160". A dash leaves a side free: "0 0 0 -" lies along
/// the top. One number stands for all four.
/// </summary>
public readonly record struct Edges(float Left, float Top, float Right, float Bottom) : IParsable<Edges>
{
    internal float LeftOr0 => float.IsNaN(Left) ? 0 : Left;
    internal float RightOr0 => float.IsNaN(Right) ? 0 : Right;

    public static Edges Free => new(float.NaN, float.NaN, float.NaN, float.NaN);

    public static Edges Parse(string text, IFormatProvider? provider) =>
        TryParse(text, provider, out Edges edges)
            ? edges
            : throw new FormatException($"\"{text}\" is not four distances such as \"24 160 24 160\".");

    public static bool TryParse(string? text, IFormatProvider? provider, out Edges edges)
    {
        // Stays at four zeros when parsing fails.
        edges = default;
        string[] parts = (text ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries);
        // A single dash is copied too, so "-" equals Free. Null or blank text has no parts and
        // fails below.
        if (parts.Length == 1)
            parts = [parts[0], parts[0], parts[0], parts[0]];
        if (parts.Length != 4)
            return false;
        Span<float> sides = stackalloc float[4];
        for (int i = 0; i < 4; i++)
            if (parts[i] == "-")
                sides[i] = float.NaN;
            else if (!float.TryParse(parts[i], NumberStyles.Float, CultureInfo.InvariantCulture, out sides[i]))
                return false;
        edges = new(sides[0], sides[1], sides[2], sides[3]);
        return true;
    }
}
