using Engine;

/// <summary>What a piece of news says to a player in his language.</summary>
static class NoticeWords
{
    /// <summary>Leaves out news written only in other languages.</summary>
    public static List<NoticeData> InPlayersLanguage(IEnumerable<NoticeData> notices)
    {
        List<NoticeData> kept = [];
        foreach (NoticeData notice in notices)
        {
            Said title = Read(notice.titleKey),
                content = Read(notice.contentKey);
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

    static Said Read(string raw)
    {
        if (TextsByLanguage.Parse(raw) is not { } written)
            return new(Game.Of<Texts>().Find(raw) ?? raw, HasMap: false, HasLanguage: false);
        var texts = new TextsByLanguage(written);
        return new(texts.Nearest ?? "", HasMap: true, HasLanguage: texts.Own is not null);
    }

    /// <param name="HasMap">The text was written in several languages.</param>
    /// <param name="HasLanguage">The player's language was among them.</param>
    readonly record struct Said(string Value, bool HasMap, bool HasLanguage);
}
