using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using Engine;

/// <summary>
/// Knows what heroes, foes, places and the game's own words are called. In a text these words may have other endings.
/// </summary>
sealed class WordList(Content content, string language)
{
    /// <summary>How much of a word is the same in all its forms.</summary>
    const float Stem = 0.6f;

    readonly List<(string English, Regex Found, string Own)> _words =
    [
        .. Translations
            .Words(content, language)
            .OrderByDescending(static word => word.Key.Length)
            .Select(static word =>
                (
                    word.Key,
                    new Regex(
                        $@"\b{Regex.Escape(word.Key)}(s|es)?\b",
                        char.IsUpper(word.Key[0]) ? RegexOptions.None : RegexOptions.IgnoreCase
                    ),
                    word.Value
                )
            ),
    ];

    /// <summary>Finds texts whose English has a word of the list while the translation lacks it.</summary>
    public IEnumerable<(TranslationCheck.Wanted Text, string Lacks)> FindStrange(
        IEnumerable<TranslationCheck.Wanted> texts,
        IReadOnlyDictionary<string, string> written
    )
    {
        foreach (TranslationCheck.Wanted text in texts)
        {
            if (!written.TryGetValue(text.Text.Name, out string? own))
                continue;
            string rest = TranslationCheck.Mark.Replace(text.Text.en, "");
            foreach ((string english, Regex found, string word) in _words)
            {
                if (!found.IsMatch(rest))
                    continue;
                // "Golden Ghoul" has no other ghoul in it.
                rest = found.Replace(rest, "");
                if (!word.Split('|').Any(one => Has(own, one)))
                    yield return (
                        text,
                        $"{language}/{text.File} {text.Text.Name}: {english} = {word}, but: "
                            + own.ReplaceLineEndings(" ")
                    );
            }
        }
    }

    static bool Has(string text, string word)
    {
        string plain = Plain(text);
        return Plain(word)
            .Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .All(part => plain.Contains(part[..StemOf(part)], StringComparison.Ordinal));
    }

    /// <summary>Short words, and those of Japanese and Chinese, have no ending to lose.</summary>
    static int StemOf(string word) =>
        word.Length < 4 || word[0] > 0x2E80 ? word.Length : (int)MathF.Ceiling(word.Length * Stem);

    /// <summary>The text without accents, since a plural may bring one.</summary>
    static string Plain(string text) =>
        string.Concat(
                text.Normalize(NormalizationForm.FormD)
                    .Where(static letter =>
                        CharUnicodeInfo.GetUnicodeCategory(letter) != UnicodeCategory.NonSpacingMark
                    )
            )
            .ToLowerInvariant();
}
