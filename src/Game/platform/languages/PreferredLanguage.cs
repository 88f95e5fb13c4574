using Engine;

/// <summary>
/// The player's language. The choice that is stored on this device counts more than the one in the save.
/// </summary>
public static class PreferredLanguage
{
    public const string StoreKey = "pref_locale_code";

    /// <summary>In the order of <see cref="LanguageType"/>.</summary>
    static readonly IReadOnlyList<string> _known = [.. Enum.GetValues<LanguageType>().Select(CodeOf)];

    public static LanguageType Current => (LanguageType)_known.ToList().IndexOf(Game.Of<Texts>().Language);

    /// <summary>Called before the save is loaded.</summary>
    public static void ApplyStored() => Choose(Game.Of<KeyValueStore>().GetText(StoreKey));

    public static string CodeOf(LanguageType language) =>
        language switch
        {
            LanguageType.Korean => "ko-KR",
            LanguageType.English => "en-US",
            LanguageType.ChineseSimplified => "zh-CN",
            LanguageType.ChineseTraditional => "zh-TW",
            LanguageType.Japanese => "ja-JP",
            LanguageType.Russian => "ru-RU",
            LanguageType.PortugueseBrazil => "pt-BR",
            LanguageType.PortuguesePortugal => "pt-PT",
            LanguageType.SpanishMexico => "es-MX",
            LanguageType.SpanishSpain => "es-ES",
            LanguageType.German => "de-DE",
            LanguageType.French => "fr-FR",
            LanguageType.Italian => "it-IT",
            _ => throw new ArgumentOutOfRangeException(nameof(language), language, "This language has no code."),
        };

    /// <summary>Called when the player chooses a language.</summary>
    public static void Choose(LanguageType language)
    {
        string code = CodeOf(language);
        Choose(code);
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.Local.preferredLocaleCode = code;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    /// <summary>Does nothing for an unknown language, or one in which something is still missing.</summary>
    public static void Choose(string? code)
    {
        if (Game.Find<Texts>() is not { } texts)
            return; // A save can be read without any screen.
        string? language = texts.Languages.FirstOrDefault(known =>
            known.Equals(code, StringComparison.OrdinalIgnoreCase)
        );
        if (language is null)
            return;
        // Stored before any text changes, so that the next start has the new language even if the game is closed right
        // now.
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetText(StoreKey, language);
        store.Flush();
        texts.Language = language;
    }

    /// <summary>Keeps this device's language as it is, whatever the player chooses on another device.</summary>
    public static void Keep()
    {
        if (Game.Of<KeyValueStore>().GetText(StoreKey) is not { Length: > 0 })
            Choose(Game.Of<Texts>().Language);
    }

    /// <summary>Called once the save is loaded.</summary>
    public static void ApplyTo(LocalData local)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        if (store.GetText(StoreKey) is { Length: > 0 } chosen)
        {
            if (IsKnown(chosen))
            {
                local.preferredLocaleCode = chosen;
                return;
            }
            store.Delete(StoreKey);
            store.Flush();
        }
        Choose(local.preferredLocaleCode);
    }

    static bool IsKnown(string code) => _known.Contains(code, StringComparer.OrdinalIgnoreCase);
}
