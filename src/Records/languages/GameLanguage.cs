/// <summary>
/// A language of the game, named by its code. Players see them in the order of the file. Korean and English lie in
/// content/texts; all others have a folder of their own.
/// </summary>
[Folder("languages", Many = true)]
public sealed class GameLanguage : ContentRecord
{
    public const string Korean = "ko-KR",
        English = "en-US";

    /// <summary>The name of the language in itself, and a greeting.</summary>
    public required string title,
        hello;

    /// <summary>
    /// Whether everything is translated. Only then can players choose the language, and from then on the content check
    /// reports each text that it lacks.
    /// </summary>
    public bool isComplete;

    /// <summary>The font for all of its texts. Korean and English have two, one of them for titles.</summary>
    public string? font;

    /// <summary>What stands behind a number in percent, and between a name and its value.</summary>
    public string percent = "%",
        colon = ": ";

    /// <summary>
    /// The language whose texts count where this one has none: European Portuguese has the Brazilian texts, except for
    /// those of its own.
    /// </summary>
    public string? basedOn;

    /// <summary>
    /// The full code of a language, such as "de-DE" for "de"; null for one that the game doesn't know.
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
    /// The language's name in letters and news: "pt-br", "zh-hant", "zh-hans", and for all others the first part of the
    /// code.
    /// </summary>
    /// <param name="code">In any spelling, such as "pt_BR" or "zh-TW".</param>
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
