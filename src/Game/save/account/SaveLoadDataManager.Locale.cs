/*
 * Sets the language of the game's texts from a locale code and keeps the choice in the key-value
 * store, which can be read before the save. The early call applies the stored code. Once there is
 * a save, ApplyPreferredLocaleFromLocalSave copies a valid stored code into it, or applies the
 * save's own code if the store has none that is valid.
 */
using System.Collections.Immutable;
using Engine;

/// <summary>The player's language. What this device was told counts more than what the save says.</summary>
public partial class SaveLoadDataManager
{
    const string PreferredLocalePlayerPrefKey = "pref_locale_code";

    static readonly ImmutableArray<string> ValidLocales =
        ["ko-KR", "en-US", "zh-CN", "zh-TW", "ja-JP", "ru-RU", "pt-BR", "pt-PT", "es-MX", "es-ES", "de-DE", "fr-FR", "it-IT"];

    /// <summary>Before the save is loaded.</summary>
    public static void ApplyPreferredLocaleFromPlayerPrefEarly()
    {
        string chosen = Game.Find<KeyValueStore>()?.GetText(PreferredLocalePlayerPrefKey) ?? "";
        if (IsValidLocale(chosen)) TrySetSelectedLocaleByCode(chosen);
    }

    /// <summary>Does nothing for a language in which the game doesn't speak.</summary>
    public static void TrySetSelectedLocaleByCode(string? code)
    {
        // Fewer languages are handled here than ValidLocales lists: "ja-JP" is a valid code but
        // changes neither the texts nor the store.
        string? language = code?.ToUpperInvariant() switch { "KO-KR" => "ko", "EN-US" => "en", _ => null };
        if (language is null || Game.Find<Texts>() is not { } texts) return;
        texts.Language = language;
        Game.Find<KeyValueStore>()?.SetText(PreferredLocalePlayerPrefKey, language == "ko" ? "ko-KR" : "en-US");
    }

    void ApplyPreferredLocaleFromLocalSave()
    {
        if (Game.Find<KeyValueStore>() is { } store && store.GetText(PreferredLocalePlayerPrefKey) is { Length: > 0 } chosen)
        {
            if (IsValidLocale(chosen))
            {
                // Only the save is brought in line here; the texts are not touched.
                if (!chosen.Equals(Local.preferredLocaleCode, StringComparison.OrdinalIgnoreCase)) Local.preferredLocaleCode = chosen;
                return;
            }
            // An unknown code is deleted, so that the save's own code decides now and on later
            // starts.
            store.Delete(PreferredLocalePlayerPrefKey);
            store.Flush();
        }
        if (IsValidLocale(Local.preferredLocaleCode)) TrySetSelectedLocaleByCode(Local.preferredLocaleCode);
    }

    /// <summary>
    /// Ignores case, so "EN-us" is valid, as it is for the switch above.
    /// </summary>
    static bool IsValidLocale(string code) => ValidLocales.Contains(code, StringComparer.OrdinalIgnoreCase);
}
