using System.Text.Json;
using Engine;

/// <summary>
/// A text that letters and news bring along in several languages, and what the player reads of it. Of a language that
/// comes twice, the last text counts.
/// </summary>
/// <param name="texts">The languages in any spelling, such as "zh-TW" or "zh-hant".</param>
public sealed class TextsByLanguage(IEnumerable<(string Language, string Text)> texts)
{
    const string English = "en",
        Chinese = "zh";

    readonly List<(string Language, string Text)> _texts =
    [
        .. texts.Select(static text => (GameLanguage.PlainNameOf(text.Language), text.Text)),
    ];

    /// <summary>The text in the player's language; null if there is none.</summary>
    public string? Own => In(Wanted) ?? In(Wanted.Split('-')[0]);

    /// <summary>
    /// The text that the player understands best: in his language, the other Chinese, English, or whatever comes first.
    /// Null without any text.
    /// </summary>
    public string? Nearest =>
        Own
        ?? (Wanted.StartsWith(Chinese, StringComparison.Ordinal) ? In("zh-hans") ?? In("zh-hant") : null)
        ?? In(English)
        ?? _texts.FirstOrDefault().Text;

    static string Wanted => GameLanguage.PlainNameOf(Game.Of<Texts>().Language);

    /// <param name="language">Its plain name, such as "ko" or "zh-hant".</param>
    public string? In(string language) => _texts.FindLast(text => text.Language == language).Text;

    /// <summary>
    /// Reads texts that the server sends as JSON, such as {"ko": "안녕", "en": "Hello"}. Null for a plain text.
    /// </summary>
    public static List<(string Language, string Text)>? Parse(string? written)
    {
        if (written?.TrimStart().StartsWith('{') != true)
            return null;
        List<(string, string)> texts;
        try
        {
            using JsonDocument document = JsonDocument.Parse(written);
            texts =
            [
                .. from text in document.RootElement.EnumerateObject()
                where text.Value.ValueKind != JsonValueKind.Null
                select (text.Name, text.Value.ToString()),
            ];
        }
        catch (JsonException)
        {
            texts = ParseByHand(written);
        }
        return texts.Count > 0 ? texts : null;
    }

    /// <summary>Some were written by hand, with JSON that isn't quite correct.</summary>
    static List<(string, string)> ParseByHand(string written) =>
        [
            .. from piece in written.Trim().Trim('{', '}').Split(',')
            let parts = piece.Split(':', 2)
            where parts.Length == 2
            select (parts[0].Trim().Trim('"'), parts[1].Trim().Trim('"')),
        ];
}
