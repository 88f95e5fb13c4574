namespace Server;

/// <summary>The texts of the server's web pages and letters in one language.</summary>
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

    /// <summary>The one font that this language needs; null if titles and texts each have their usual font.</summary>
    public string? Font { get; }

    public string this[string key] => _texts[key];

    /// <summary>
    /// The text for this key. What isn't a key is returned as it is, since letters may contain either.
    /// </summary>
    public string Read(string text) => _texts.GetValueOrDefault(text, text);

    /// <summary>The name of an item, by the game's own key, such as "item.star-gem".</summary>
    public string Of(ItemIDType item) => this[$"item.{AccountItems.Underlined(item).Replace('_', '-')}"];

    public string Of(ItemRarity rarity) => this[$"rarity.{rarity}"];

    public static IEnumerable<GameLanguage> Offered(Content content) =>
        content.All<GameLanguage>().Where(static language => language.isComplete);

    /// <param name="asked">
    /// A language code, or the value of a browser's Accept-Language header: "de-AT, de;q=0.9, en;q=0.8".
    /// </param>
    public static Words In(Content content, string? asked)
    {
        foreach (string one in (asked ?? "").Split(','))
        {
            string code = one.Split(';')[0].Trim();
            if (GameLanguage.PlainNameOf(code) == "zh-hant")
                code = "zh-TW";
            // An exact match counts even if the translation isn't finished yet: the game may already use it.
            GameLanguage? exact = content
                .All<GameLanguage>()
                .FirstOrDefault(language => language.Name.Equals(code, StringComparison.OrdinalIgnoreCase));
            GameLanguage? closest = exact
                ?? Offered(content).FirstOrDefault(language => GameLanguage.IsSameLanguage(language.Name, code));
            if (closest is not null)
                return new(content, closest);
        }
        return new(content, content.Get<GameLanguage>(GameLanguage.English));
    }
}
