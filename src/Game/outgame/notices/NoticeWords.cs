using System.Text.Json;
using Engine;

/// <summary>What a piece of news says to a player in his language.</summary>
static class NoticeWords
{
    const string English = "en";

    /// <summary>Without those that have texts, and none that he can read.</summary>
    public static List<NoticeData> InPlayersLanguage(IEnumerable<NoticeData> notices)
    {
        string language = GameLanguage.PlainNameOf(Game.Of<Texts>().Language);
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
