using System.Globalization;
using System.Text;

/// <summary>
/// Which names players may choose. The game checks this while they type, and the server checks it again.
/// </summary>
public static class DisplayNames
{
    /// <summary>Letters as a reader counts them, and not as they are stored.</summary>
    public const int MostLetters = 12;

    public static bool IsTooLong(string name) => new StringInfo(name).LengthInTextElements > MostLetters;

    /// <summary>Two names that look alike have the same normal form.</summary>
    public static string Normalize(string name) => name.Trim().Normalize(NormalizationForm.FormKC).ToLowerInvariant();

    /// <param name="allowsAllScripts">Otherwise only Korean and English letters.</param>
    public static bool HasOnlyLetters(string name, bool allowsAllScripts)
    {
        foreach (char letter in name)
            if (
                !IsPlain(letter)
                && !(allowsAllScripts && (IsLatin(letter) || IsCyrillic(letter) || IsEastAsian(letter)))
            )
                return false;
        return name.Length > 0;
    }

    /// <summary>Such as é or ß.</summary>
    public static bool IsLatin(char letter) => letter is >= '\u00C0' and <= '\u017F' and not '\u00D7' and not '\u00F7';

    public static bool IsCyrillic(char letter) => letter is >= '\u0400' and <= '\u052F';

    /// <summary>Japanese and Chinese.</summary>
    public static bool IsEastAsian(char letter) => letter is >= '\u3040' and <= '\u30FF' or >= '\u4E00' and <= '\u9FFF';

    static bool IsPlain(char letter) =>
        char.IsAsciiLetterOrDigit(letter) || letter is >= '가' and <= '힣' or '_' or '-';
}
