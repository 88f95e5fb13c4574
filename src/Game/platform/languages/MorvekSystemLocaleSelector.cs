using System.Globalization;
using Engine;

/// <summary>
/// The language in which the game starts: what the player chose, or else the closest to the system's.
/// </summary>
public static class MorvekSystemLocaleSelector
{
    const string TraditionalChineseLocaleCode = "zh-TW";

    /// <param name="available">Codes such as "ko-KR".</param>
    /// <param name="system">The system's language; left out, the one that is set.</param>
    /// <returns>One of them, or null when none comes close.</returns>
    public static string? GetStartupLocale(IReadOnlyList<string> available, KeyValueStore store, string? system = null)
    {
        string chosen = store.GetText(PreferredLanguage.StoreKey);
        if (available.Contains(chosen))
            return chosen;
        system = (system ?? CultureInfo.CurrentUICulture.Name).Trim().Replace('_', '-');
        if (IsTraditionalChinese(system) && available.Contains(TraditionalChineseLocaleCode))
            return TraditionalChineseLocaleCode;
        return available.FirstOrDefault(code => code.Equals(system, StringComparison.OrdinalIgnoreCase))
            ?? available.FirstOrDefault(code => GameLanguage.IsSameLanguage(code, system));
    }

    static bool IsTraditionalChinese(string code)
    {
        foreach (string known in (ReadOnlySpan<string>)["zh-Hant", "zh-TW", "zh-HK", "zh-MO"])
            if (
                code.Equals(known, StringComparison.OrdinalIgnoreCase)
                || code.StartsWith(known + "-", StringComparison.OrdinalIgnoreCase)
            )
                return true;
        return false;
    }
}
