using System.Text.Json;
using Engine;

/// <summary>What a piece of news says to a player in his language.</summary>
static class NoticeWords
{
    const string English = "en";

    /// <summary>Leaves out news written only in other languages.</summary>
    public static List<NoticeData> InPlayersLanguage(IEnumerable<NoticeData> notices)
    {
        string language = GameLanguage.PlainNameOf(Game.Of<Texts>().Language);
        List<NoticeData> kept = [];
        foreach (NoticeData notice in notices)
        {
            Said title = Read(notice.titleKey, language),
                content = Read(notice.contentKey, language);
            bool hasMap = title.HasMap || content.HasMap,
                isReadable = title.HasLanguage || content.HasLanguage;
            if (hasMap && !isReadable)
                continue;
            notice.titleKey = title.Value;
            notice.contentKey = content.Value;
            kept.Add(notice);
        }
        return kept;
    }

    static Said Read(string raw, string language)
    {
        if (ReadMap(raw) is not { Count: > 0 } texts)
            return new(Game.Of<Texts>().Find(raw) ?? raw, HasMap: false, HasLanguage: false);
        if ((Find(language) ?? Find(language.Split('-')[0])) is { } own)
            return new(own, HasMap: true, HasLanguage: true);
        return new(Find(English) ?? texts[0].Text, HasMap: true, HasLanguage: false);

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

    /// <param name="HasMap">The text was written in several languages.</param>
    /// <param name="HasLanguage">The player's language was among them.</param>
    readonly record struct Said(string Value, bool HasMap, bool HasLanguage);
}
