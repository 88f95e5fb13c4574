using System.Globalization;

namespace Engine;

/// <summary>
/// Writes the numbers of a sentence: whole ones in groups, unless their blank asks for something else. A blank can
/// bring the words that a Slavic language needs beside 1, 2 and 5: "{0:# сундук|# сундука|# сундуков}".
/// </summary>
sealed class SentenceNumbers(CultureInfo writing) : IFormatProvider, ICustomFormatter
{
    public object? GetFormat(Type? formatType) =>
        formatType == typeof(ICustomFormatter) ? this : writing.GetFormat(formatType);

    public string Format(string? format, object? arg, IFormatProvider? formatProvider)
    {
        if (format?.Split('|') is [var one, var few, var many])
            return (arg is IFormattable ? WordFor(Convert.ToDouble(arg, writing), one, few, many) : many).Replace(
                "#",
                Format(null, arg, formatProvider)
            );
        return arg is IFormattable value
            ? value.ToString(format ?? (arg is int or long ? "N0" : null), writing)
            : arg?.ToString() ?? "";
    }

    /// <summary>21 goes like 1, but 11 like 5. A fraction goes like 2.</summary>
    static string WordFor(double number, string one, string few, string many) =>
        (Math.Abs(number) % 100) switch
        {
            var rest when rest != Math.Floor(rest) => few,
            >= 11 and <= 14 => many,
            var rest => (rest % 10) switch
            {
                1 => one,
                2 or 3 or 4 => few,
                _ => many,
            },
        };
}
