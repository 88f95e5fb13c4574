using Engine;

/// <summary>What a piece of news says to a player in his language.</summary>
static class NoticeWords
{
    /// <summary>Reads what the server has told, and leaves out news written only in other languages.</summary>
    public static List<NoticeData> InPlayersLanguage(List<NoticeBackendEntry> told)
    {
        List<NoticeData> kept = [];
        foreach (NoticeBackendEntry notice in told)
        {
            if (string.IsNullOrEmpty(notice.noticeId))
                continue;
            Said title = Read(notice.titleKey),
                content = Read(notice.contentKey);
            bool hasMap = title.HasMap || content.HasMap,
                isReadable = title.HasLanguage || content.HasLanguage;
            if (hasMap && !isReadable)
                continue;
            kept.Add(
                new()
                {
                    noticeId = notice.noticeId,
                    titleKey = title.Value,
                    contentKey = content.Value,
                    startDate = notice.startDate,
                    endDate = notice.endDate,
                    startAtMs = notice.startAtMs,
                    endAtMs = notice.endAtMs,
                    priority = notice.priority,
                    autoCloseDuration = notice.autoCloseDuration,
                    iconUrl = notice.iconUrl,
                }
            );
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
