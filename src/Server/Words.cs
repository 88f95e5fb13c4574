namespace Server;

/// <summary>
/// What the server says to people, in one language. It reads the texts when somebody first opens a page.
/// </summary>
sealed class Words
{
    readonly IReadOnlyDictionary<string, string> _texts;

    Words(Content content, GameLanguage language)
    {
        Language = language.Name;
        Font = language.font;
        _texts = Translations.Whole(content, language.Name);
    }

    public string Language { get; }

    /// <summary>
    /// The font for all that is written in this language; null where titles and texts have their own.
    /// </summary>
    public string? Font { get; }

    public string this[string key] => _texts[key];

    /// <summary>A text that may be a key, as in letters.</summary>
    public string Read(string text) => _texts.GetValueOrDefault(text, text);

    /// <summary>Things are called as in the game: "item.star-gem".</summary>
    public string Of(ItemIDType item) => this[$"item.{AccountItems.Underlined(item).Replace('_', '-')}"];

    public string Of(ItemRarity rarity) => this[$"rarity.{rarity}"];

    public static IEnumerable<GameLanguage> Offered(Content content) =>
        content.All<GameLanguage>().Where(static language => language.isComplete);

    /// <param name="asked">A code, or all that a browser likes, the best first: "de-AT, de;q=0.9, en;q=0.8".</param>
    public static Words In(Content content, string? asked)
    {
        foreach (string one in (asked ?? "").Split(','))
        {
            string code = one.Split(';')[0].Trim();
            if (code.StartsWith("zh-Hant", StringComparison.OrdinalIgnoreCase) || code is "zh-HK" or "zh-MO")
                code = "zh-TW";
            // The game may ask for a language that is still being written.
            if (content.Find<GameLanguage>(code) is { } exact)
                return new(content, exact);
            // The whole first part must be the same: "kok-IN" is no Korean.
            string plain = PlainOf(code);
            GameLanguage? close = Offered(content)
                .FirstOrDefault(language => PlainOf(language.Name).Equals(plain, StringComparison.OrdinalIgnoreCase));
            if (close is not null)
                return new(content, close);
        }
        return new(content, content.Get<GameLanguage>(GameLanguage.English));

        static string PlainOf(string code) => code.Split('-')[0];
    }
}
