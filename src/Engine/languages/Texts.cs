using System.Globalization;

namespace Engine;

/// <summary>All texts of the game in the player's language, by their keys.</summary>
public sealed class Texts(Content content)
{
    string _language = "ko";

    /// <summary>Changes with the language, so that shown texts know when to ask again.</summary>
    public int Edition { get; private set; }

    public event Action? Changed;

    public static IReadOnlyList<string> Languages { get; } = ["ko", "en"];

    /// <summary>"ko" or "en".</summary>
    public string Language
    {
        get => _language;
        set
        {
            if (_language == value || !Languages.Contains(value)) return;
            _language = value;
            Edition++;
            Changed.Tell("texts");
        }
    }

    /// <summary>Null when there is no such key.</summary>
    public string? Find(string key) => content.Find<TextRecord>(key) is { } text ? Of(text) : null;

    /// <summary>Of a text that stands inside another record and has no key.</summary>
    public string Of(TextRecord text) => _language == "ko" ? text.ko : text.en;

    /// <summary>The key itself where there is no text: seen at once, and no crash.</summary>
    public string Get(string key) => Find(key) ?? key;

    /// <summary>With fewer values than blanks, the text as it stands.</summary>
    public string Format(string key, params ReadOnlySpan<object?> values)
    {
        string text = Get(key);
        try { return string.Format(CultureInfo.InvariantCulture, text, values); }
        catch (FormatException)
        {
            Log.Error($"[texts] {key} has other blanks than the {values.Length} values that it was given");
            return text;
        }
    }
}
