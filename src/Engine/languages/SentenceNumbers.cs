using System.Globalization;

namespace Engine;

/// <summary>
/// Writes the numbers of a sentence: whole ones in groups, unless their blank asks for something else.
/// </summary>
sealed class SentenceNumbers(CultureInfo writing) : IFormatProvider, ICustomFormatter
{
    public object? GetFormat(Type? formatType) =>
        formatType == typeof(ICustomFormatter) ? this : writing.GetFormat(formatType);

    public string Format(string? format, object? arg, IFormatProvider? formatProvider) =>
        arg is IFormattable value
            ? value.ToString(format ?? (arg is int or long ? "N0" : null), writing)
            : arg?.ToString() ?? "";
}
