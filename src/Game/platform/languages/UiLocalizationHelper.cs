using Engine;

/// <summary>
/// Texts for screens that must show something in any case: what the caller gives stands in for a missing text.
/// </summary>
public static class UiLocalizationHelper
{
    public const string OxStringTable = "OxStringTable",
        DefaultUiTable = OxStringTable;

    public static string LocOrFallback(string key, string fallback) => Find(key) ?? fallback;

    /// <param name="table">Changes nothing: all texts lie in one catalog.</param>
    public static string LocOrFallback(string table, string key, string fallback) => LocOrFallback(key, fallback);

    /// <summary>
    /// Without values the text stays as it is written. A fallback that doesn't fit its values is the caller's mistake.
    /// </summary>
    public static string OxLocFormatOrFallback(string key, string fallbackFormat, params object?[] values)
    {
        string? text = Find(key);
        if (values.Length == 0)
            return text ?? fallbackFormat;
        if (text is not null)
            try
            {
                return Texts.Fill(text, values);
            }
            catch (FormatException)
            {
                Log.Warning($"[texts] \"{key}\" doesn't fit its {values.Length} values");
            }
        return Texts.Fill(fallbackFormat, values);
    }

    /// <summary>In the player's language; null when there is nothing to read.</summary>
    public static string? Read(TextRecord? text) => Find(text?.Name);

    /// <summary>
    /// Null when there is no such text. Without values it stays as it is written, and also with too few of them, which
    /// is logged as a mistake.
    /// </summary>
    public static string? Find(string? key, params ReadOnlySpan<object?> values)
    {
        if (string.IsNullOrEmpty(key) || Game.Find<Texts>() is not { } texts)
            return null;
        if (texts.Find(key) is not { Length: > 0 } text)
            return null;
        return values.Length > 0 ? texts.Format(key, values) : text;
    }
}
