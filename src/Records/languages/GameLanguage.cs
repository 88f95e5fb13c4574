/// <summary>
/// A language of the game, named by its code. They stand in the order in which players choose. Korean and English lie
/// in content/texts; all others have a folder of their own.
/// </summary>
[Folder("languages", Many = true)]
public sealed class GameLanguage : ContentRecord
{
    public const string Korean = "ko-KR",
        English = "en-US";

    /// <summary>As those who speak it call it, and how they greet.</summary>
    public required string title,
        hello;

    /// <summary>
    /// Nothing is missing in it. Only then players are offered it, and from then on the check of the content names what
    /// a new text lacks.
    /// </summary>
    public bool isComplete;

    /// <summary>Writes all of its texts. Korean and English have two, one of them for titles.</summary>
    public string? font;

    /// <summary>
    /// Read where it says nothing else: Portugal reads Brazil's texts but for those that it writes itself.
    /// </summary>
    public string? basedOn;

    /// <summary>
    /// The code that begins so, such as "de-DE" for "de"; null for a language that the game doesn't know.
    /// </summary>
    public static string? CodeOf(Content content, string asked) =>
        asked.Length > 1
            ? content
                .All<GameLanguage>()
                .FirstOrDefault(language => language.Name.StartsWith(asked, StringComparison.OrdinalIgnoreCase))
                ?.Name
            : null;

    /// <summary>
    /// Whether two codes mean the same language, whatever the country: true for "en-GB" and "en-US", false for "kok-IN"
    /// and "ko-KR".
    /// </summary>
    public static bool IsSameLanguage(string code, string other) =>
        code.Split('-')[0].Equals(other.Split('-')[0], StringComparison.OrdinalIgnoreCase);

    /// <summary>
    /// As letters and news call it: "pt-br", "zh-hant", "zh-hans", and all others by their first part.
    /// </summary>
    /// <param name="code">In whatever form somebody has written it.</param>
    public static string PlainNameOf(string code)
    {
        string plain = code.Trim().Replace('_', '-').ToLowerInvariant();
        if (plain.StartsWith("zh", StringComparison.Ordinal))
            return
                plain.Contains("hant", StringComparison.Ordinal)
                || plain is [.., '-', 't', 'w'] or [.., '-', 'h', 'k'] or [.., '-', 'm', 'o']
                ? "zh-hant"
                : "zh-hans";
        if (plain.StartsWith("pt-br", StringComparison.Ordinal))
            return "pt-br";
        return plain.IndexOf('-') is > 0 and var end ? plain[..end] : plain;
    }
}
