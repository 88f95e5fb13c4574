using Engine;
using static MailService;

/// <summary>
/// What a player reads in a letter. Letters that the game knows have their texts among the game's own; all others bring
/// theirs along, in one or several languages.
/// </summary>
static class MailTexts
{
    public const string FromReservation = "Mail_Reservation_Rewards",
        KeysBack = "UI_Mail_EventKeyRefund_Subject",
        KeysBackBody = "UI_Mail_EventKeyRefund_Body";
    const string DailySupply = "UI_ZerizDailySupply_Name",
        DailySupplyBody = "UI_ZerizDailySupply_Info",
        DudisWelcome = "NPC_Mukhyeon_Greeting_Title",
        Boost = "Membership_Boost_Name",
        Fullness = "Membership_Satiety_Name";

    /// <summary>
    /// The keys of the texts that letters may use. Instead of the key, an old letter may contain its English text, so
    /// no two of these may have the same one.
    /// </summary>
    public static IReadOnlyList<string> KnownKeys { get; } =
    [
        DailySupply,
        DudisWelcome,
        "Mail_Tutorial_Rewards",
        FromReservation,
        "UI_ChallengeModeRewardDiff",
        "UI_Setting_AccountLinkReward",
        KeysBack,
        KeysBackBody,
        Boost,
        Fullness,
        DailySupplyBody,
    ];

    public static string SubjectOf(MailItem letter) =>
        Find(KeyOf(letter.id, letter.subject))
        ?? Choose(letter, letter.subject, static text => text.subject)
        ?? (letter.subject.Length > 0 ? letter.subject : Game.Of<Texts>().Get("UI_Mail_NoSubject"));

    public static string BodyOf(MailItem letter) =>
        Find(MembershipOf(letter.id) is null ? KeyOf(letter.id, letter.body) : DailySupplyBody)
        ?? Choose(letter, letter.body, static text => text.body)
        ?? letter.body;

    /// <summary>The key of the game's own text; null for a letter that brings its text along.</summary>
    /// <param name="written">The subject or the body.</param>
    public static string? KeyOf(string letter, string written) =>
        MembershipOf(letter) ?? SeasonOf(letter) ?? KnownKeyOf(written);

    /// <summary>The text of a key. Null if there is no such text.</summary>
    public static string? Find(string? key) =>
        string.IsNullOrWhiteSpace(key) || Game.Of<Texts>().Find(key) is not { Length: > 0 } text ? null : text;

    /// <summary>The membership whose daily letter this is.</summary>
    static string? MembershipOf(string letter) =>
        letter.StartsWith("membership_goblin_", StringComparison.OrdinalIgnoreCase) ? Boost
        : letter.StartsWith("membership_fullness_", StringComparison.OrdinalIgnoreCase) ? Fullness
        : null;

    /// <summary>The season whose daily gift was sent by letter.</summary>
    static string? SeasonOf(string letter)
    {
        if (!letter.StartsWith("daily_", StringComparison.Ordinal))
            return null;
        return Has("dudi_welcome") ? DudisWelcome
            : Has("2026_normal") || Has("default") ? DailySupply
            : null;

        bool Has(string part) => letter.Contains(part, StringComparison.OrdinalIgnoreCase);
    }

    static string? KnownKeyOf(string text)
    {
        if (string.IsNullOrWhiteSpace(text))
            return null;
        string written = Plain(text);
        Content content = Game.Of<Content>();
        return KnownKeys.FirstOrDefault(key => key == written)
            ?? KnownKeys.FirstOrDefault(key =>
                Plain(content.Get<TextRecord>(key).en).Equals(written, StringComparison.OrdinalIgnoreCase)
            );

        // Treats all kinds of apostrophes alike.
        static string Plain(string text) =>
            text.Trim().Replace('\u2019', '\'').Replace('\u2018', '\'').Replace('\uff07', '\'');
    }

    /// <summary>
    /// Chooses among the texts that a letter brings along. Null if it brings none. If the text itself is a map of
    /// languages, the translations beside it don't count.
    /// </summary>
    /// <param name="written">The subject or the body.</param>
    /// <param name="part">Reads the same part from a translation.</param>
    static string? Choose(MailItem letter, string written, Func<MailTranslation, string> part)
    {
        string language = string.IsNullOrWhiteSpace(letter.language) ? GameLanguage.Korean : letter.language;
        IEnumerable<(string Language, string Text)> texts = TextsByLanguage.Parse(written)
            ?? letter.translations.Select(text => (text.lang, part(text))).Prepend((language, written));
        string? said = new TextsByLanguage(texts.Where(static text => !string.IsNullOrWhiteSpace(text.Text))).Nearest;
        return Find(said) ?? said;
    }
}
