/*
 * Adds, subtracts and scales cells component by component, each operator returning a new value,
 * and reads them from text.
 */
using System.Globalization;

/// <summary>A cell, or a distance in cells. In content files it is written "3 4"; one number stands for both.</summary>
public record struct Vector2Int(int x, int y)
{
    /// <summary>
    /// Declared as fields, these take the place of the properties that the record would otherwise
    /// generate; equality compares both.
    /// </summary>
    public int x = x;
    public int y = y;

    public static Vector2Int operator +(Vector2Int a, Vector2Int b) => new(a.x + b.x, a.y + b.y);

    public static Vector2Int operator -(Vector2Int a, Vector2Int b) => new(a.x - b.x, a.y - b.y);

    public static Vector2Int operator *(Vector2Int a, int times) => new(a.x * times, a.y * times);

    public static Vector2Int Parse(string text, IFormatProvider? format)
    {
        string[] parts = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        // The count is tested first, so blank text fails before parts[0] is read. With one part,
        // parts[^1] is the same element: "3" gives (3, 3).
        if (
            parts.Length is not (1 or 2)
            || !int.TryParse(parts[0], NumberStyles.AllowLeadingSign, format, out int x)
            || !int.TryParse(parts[^1], NumberStyles.AllowLeadingSign, format, out int y)
        )
            throw new FormatException($"expected two whole numbers such as \"3 4\", but it says \"{text}\"");
        return new(x, y);
    }

    /// <summary>
    /// Parse rejects this form because of its brackets and comma.
    /// </summary>
    public override readonly string ToString() => $"({x}, {y})";
}
