using System.Text.Json;
using Engine;

/// <summary>What a piece of news says to a player in his language.</summary>
static class NoticeWords
{
    const string English = "en";

    /// <summary>Without those that have texts, and none that he can read.</summary>
    public static List<NoticeData> InPlayersLanguage(IEnumerable<NoticeData> notices)
    {
        string language = NameOf(Game.Of<Texts>().Language);
        List<NoticeData> kept = [];
        foreach (NoticeData notice in notices)
        {
            (string title, string content) = (notice.titleKey, notice.contentKey);
            (Said Title, Said Content) read = (Read(title, language), Read(content, language));
            if ((read.Title.HasMap || read.Content.HasMap) && !read.Title.HasLanguage && !read.Content.HasLanguage)
                continue;
            (notice.titleKey, notice.contentKey) = (read.Title.Value, read.Content.Value);
            kept.Add(notice);
        }
        return kept;
    }

    /// <summary>As news name languages: "pt-br", "zh-hant", and all others by their first part.</summary>
    public static string NameOf(string? code)
    {
        if (string.IsNullOrWhiteSpace(code))
            return English;
        string plain = code.Trim().Replace('_', '-').ToLowerInvariant();
        if (plain.StartsWith("zh-", StringComparison.Ordinal))
            return
                plain.Contains("hant", StringComparison.Ordinal)
                || plain is [.., '-', 't', 'w'] or [.., '-', 'h', 'k'] or [.., '-', 'm', 'o']
                ? "zh-hant"
                : "zh-hans";
        if (plain.StartsWith("pt-br", StringComparison.Ordinal))
            return "pt-br";
        return plain.IndexOf('-') is > 0 and var end ? plain[..end] : plain;
    }

    static Said Read(string raw, string language)
    {
        raw ??= "";
        if (ReadMap(raw) is not { Count: > 0 } texts)
            return new(Game.Of<Texts>().Find(raw) ?? raw, false, false);
        if ((Find(language) ?? Find(language.Split('-')[0])) is { } own)
            return new(own, true, true);
        return new(Find(English) ?? texts[0].Text, true, false);

        string? Find(string wanted) =>
            texts.FindIndex(text => text.Language == wanted) is >= 0 and var place ? texts[place].Text : null;
    }

    /// <summary>Null for a plain text.</summary>
    static List<(string Language, string Text)>? ReadMap(string raw)
    {
        if (!raw.TrimStart().StartsWith('{'))
            return null;
        try
        {
            using JsonDocument document = JsonDocument.Parse(raw);
            return
            [
                .. from text in document.RootElement.EnumerateObject()
                where text.Value.ValueKind != JsonValueKind.Null
                select (text.Name.ToLowerInvariant(), text.Value.ToString()),
            ];
        }
        catch (JsonException)
        {
            return null;
        }
    }

    readonly record struct Said(string Value, bool HasMap, bool HasLanguage);
}
