using Engine;

/// <summary>
/// Finds texts for screens that must show something in any case. Where a text is missing, they show the fallback that
/// they have given.
/// </summary>
public static class UiLocalizationHelper
{
    public const string OxStringTable = "OxStringTable",
        DefaultUiTable = OxStringTable;

    public static string LocOrFallback(string key, string fallback) => Find(key) ?? fallback;

    /// <param name="table">Changes nothing: all texts lie in one catalog.</param>
    public static string LocOrFallback(string table, string key, string fallback) => LocOrFallback(key, fallback);

    /// <summary>
    /// Fills the values, if there are any, into the text. If there is no such text, or it doesn't fit the values, they
    /// are filled into the fallback. A fallback that doesn't fit either is a mistake of the caller, and throws.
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

    /// <summary>The text in the player's language; null when there is none.</summary>
    public static string? Read(TextRecord? text) => Find(text?.Name);

    /// <summary>
    /// The text with the values filled in; null when there is no such text. Without values it stays as it is written.
    /// It also does when it needs more values than it gets, but that is logged as a mistake.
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
