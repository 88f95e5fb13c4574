using System.Text.Json;
using Engine;

/// <summary>
/// Finds the text of a letter in the player's language. Letters that the game knows have their texts among the game's
/// own; all others bring theirs along, in one or several languages.
/// </summary>
public static partial class MailService
{
    const string DailyNormalMailSubjectKey = "UI_ZerizDailySupply_Name",
        DailyDudiWelcomeMailSubjectKey = "NPC_Mukhyeon_Greeting_Title",
        ReservationRewardMailSubjectKey = "Mail_Reservation_Rewards";
    const string EventKeyRefundMailSubjectKey = "UI_Mail_EventKeyRefund_Subject",
        EventKeyRefundMailBodyKey = "UI_Mail_EventKeyRefund_Body";
    const string BoostMembershipNameKey = "Membership_Boost_Name",
        FullnessMembershipNameKey = "Membership_Satiety_Name",
        DailySupplyInfoKey = "UI_ZerizDailySupply_Info";
    const string MissingMailSubjectKey = "UI_Mail_NoSubject";
    const string English = "en",
        Korean = "ko",
        Chinese = "zh";

    /// <summary>
    /// The keys of the texts that letters may use. Instead of the key, an old letter may contain its English text, so
    /// no two of these may have the same one.
    /// </summary>
    public static readonly IReadOnlyList<string> KnownMailSubjectKeys =
    [
        DailyNormalMailSubjectKey,
        DailyDudiWelcomeMailSubjectKey,
        "Mail_Tutorial_Rewards",
        ReservationRewardMailSubjectKey,
        "UI_ChallengeModeRewardDiff",
        "UI_Setting_AccountLinkReward",
        EventKeyRefundMailSubjectKey,
        EventKeyRefundMailBodyKey,
        BoostMembershipNameKey,
        FullnessMembershipNameKey,
        DailySupplyInfoKey,
    ];

    public static string GetDisplayMailSubject(MailItem? mail) =>
        mail is null
            ? Game.Of<Texts>().Get(MissingMailSubjectKey)
            : GetDisplayMailSubject(mail.id, mail.subject, mail.language, mail.translations);

    public static string GetDisplayMailSubject(
        string? mailId,
        string? subject,
        string? baseLanguage,
        IReadOnlyList<MailTranslation>? translations
    ) =>
        Read(ResolveMailSubjectKeyForDisplay(mailId, subject))
        ?? ResolveCustomMailText(subject, baseLanguage, translations, static text => text.subject)
        ?? (string.IsNullOrEmpty(subject) ? Game.Of<Texts>().Get(MissingMailSubjectKey) : subject);

    public static string GetDisplayMailBody(MailItem? mail) =>
        mail is null
            ? ""
            : Read(
                ResolveMembershipMailKey(mail.id, isSubject: false)
                    ?? ResolveMailSubjectKeyForDisplay(mail.id, mail.body)
            )
                ?? ResolveCustomMailText(mail.body, mail.language, mail.translations, static text => text.body)
                ?? mail.body;

    /// <summary>The key of the game's own text; null for a letter that brings its subject along.</summary>
    public static string? ResolveMailSubjectKeyForDisplay(string? mailId, string? subject) =>
        ResolveMembershipMailKey(mailId, isSubject: true)
        ?? ResolveDailyMailSubjectKey(mailId)
        ?? TryMatchKnownMailSubjectKey(subject);

    /// <summary>The player's language, as letters name it: "zh-hans" or "en", for example.</summary>
    public static string GetPreferredMailLanguage() => GameLanguage.PlainNameOf(Game.Of<Texts>().Language);

    /// <summary>
    /// Finds the text to show for a value: a map of texts by language, also as JSON, the key of a text, or plain text.
    /// </summary>
    public static string ParseLocalizedString(object? value, string fallback) =>
        value switch
        {
            null => fallback,
            string text when ReadJson(text) is { } map && ParseLocalizedString(map, "") is { Length: > 0 } said => said,
            string text => Read(text) ?? text,
            IReadOnlyDictionary<string, string> map => map.GetValueOrDefault(LanguageInMaps())
                ?? map.GetValueOrDefault(Korean)
                ?? map.GetValueOrDefault(English)
                ?? map.Values.FirstOrDefault()
                ?? fallback,
            _ => value.ToString() ?? fallback,
        };

    /// <summary>
    /// The player's language, as the maps of <see cref="ParseLocalizedString"/> name it. Unlike letters, they call the
    /// two kinds of Chinese "zh-CN" and "zh-TW".
    /// </summary>
    static string LanguageInMaps()
    {
        string code = Game.Of<Texts>().Language;
        return code is "zh-CN" or "zh-TW" ? code : code.Split('-')[0];
    }

    static string? ResolveMembershipMailKey(string? mailId, bool isSubject)
    {
        string? name =
            Begins("membership_goblin_") ? BoostMembershipNameKey
            : Begins("membership_fullness_") ? FullnessMembershipNameKey
            : null;
        return name is null || isSubject ? name : DailySupplyInfoKey;

        bool Begins(string with) => mailId?.StartsWith(with, StringComparison.OrdinalIgnoreCase) == true;
    }

    static string? ResolveDailyMailSubjectKey(string? mailId)
    {
        if (mailId?.StartsWith("daily_", StringComparison.Ordinal) != true)
            return null;
        return Has("dudi_welcome") ? DailyDudiWelcomeMailSubjectKey
            : Has("2026_normal") || Has("default") ? DailyNormalMailSubjectKey
            : null;

        bool Has(string part) => mailId.Contains(part, StringComparison.OrdinalIgnoreCase);
    }

    static string? TryMatchKnownMailSubjectKey(string? subject)
    {
        if (string.IsNullOrWhiteSpace(subject))
            return null;
        string written = Plain(subject);
        foreach (string key in KnownMailSubjectKeys)
            if (key == written)
                return key;
        Content content = Game.Of<Content>();
        foreach (string key in KnownMailSubjectKeys)
            if (Plain(content.Get<TextRecord>(key).en).Equals(written, StringComparison.OrdinalIgnoreCase))
                return key;
        return null;

        // Treats all kinds of apostrophes alike.
        static string Plain(string text) =>
            text.Trim().Replace('\u2019', '\'').Replace('\u2018', '\'').Replace('\uff07', '\'');
    }

    /// <summary>The text of a key. Null if there is no such text.</summary>
    static string? Read(string? key) =>
        string.IsNullOrWhiteSpace(key) || Game.Of<Texts>().Find(key) is not { Length: > 0 } text ? null : text;

    /// <summary>Chooses among the texts that a letter brings along. Null if it brings none.</summary>
    /// <param name="raw">The subject or the body.</param>
    /// <param name="field">Reads the same part from a translation.</param>
    static string? ResolveCustomMailText(
        string? raw,
        string? baseLanguage,
        IReadOnlyList<MailTranslation>? translations,
        Func<MailTranslation, string> field
    )
    {
        List<(string Language, string Text)> texts = TextsOf(raw, baseLanguage, translations, field);
        string wanted = GetPreferredMailLanguage();
        string? said = Find(wanted)
            ?? Find(wanted.Split('-')[0])
            ?? (wanted.StartsWith(Chinese, StringComparison.Ordinal) ? Find("zh-hans") ?? Find("zh-hant") : null)
            ?? Find(English)
            ?? texts.Find(static text => !string.IsNullOrWhiteSpace(text.Text)).Text;
        return Read(said) ?? said;

        string? Find(string language) =>
            texts.Find(text => text.Language == language && !string.IsNullOrWhiteSpace(text.Text)).Text;
    }

    /// <summary>
    /// The texts that a letter brings along, each language once. If the text itself is a map of languages, the
    /// translations beside it don't count.
    /// </summary>
    static List<(string Language, string Text)> TextsOf(
        string? raw,
        string? baseLanguage,
        IReadOnlyList<MailTranslation>? translations,
        Func<MailTranslation, string> field
    )
    {
        List<(string Language, string Text)> texts = [];
        foreach ((string language, string text) in ReadJson(raw) ?? [])
            if (!string.IsNullOrWhiteSpace(language))
                Put(language, text);
        if (texts.Count == 0)
        {
            if (!string.IsNullOrWhiteSpace(raw))
                Put(string.IsNullOrWhiteSpace(baseLanguage) ? Korean : baseLanguage, raw);
            foreach (MailTranslation translation in translations ?? [])
                if (!string.IsNullOrWhiteSpace(translation.lang) && !string.IsNullOrWhiteSpace(field(translation)))
                    Put(translation.lang, field(translation));
        }
        return texts;

        void Put(string language, string text)
        {
            string code = GameLanguage.PlainNameOf(language);
            if (texts.FindIndex(known => known.Language == code) is >= 0 and var place)
                texts[place] = (code, text);
            else
                texts.Add((code, text));
        }
    }

    /// <summary>Reads a JSON map of texts by language. Null if the text isn't one.</summary>
    static Dictionary<string, string>? ReadJson(string? raw)
    {
        if (raw?.TrimStart().StartsWith('{') != true)
            return null;
        Dictionary<string, string>? texts;
        try
        {
            using JsonDocument document = JsonDocument.Parse(raw);
            texts = [];
            foreach (JsonProperty text in document.RootElement.EnumerateObject())
                if (text.Value.ValueKind != JsonValueKind.Null)
                    texts[text.Name] = text.Value.ToString();
        }
        // Some letters are written by hand, with JSON that isn't quite correct.
        catch (JsonException)
        {
            texts = ParseSimpleJsonDict(raw);
        }
        return texts.Count > 0 ? texts : null;
    }

    static Dictionary<string, string> ParseSimpleJsonDict(string json)
    {
        Dictionary<string, string> found = [];
        foreach (string piece in json.Trim().Trim('{', '}').Split(','))
            if (piece.Split(':', 2) is [var key, var value])
                found[key.Trim().Trim('"')] = value.Trim().Trim('"');
        return found;
    }
}
