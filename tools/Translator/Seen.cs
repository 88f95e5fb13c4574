using System.Security.Cryptography;
using System.Text;
using Engine;

/// <summary>
/// Translations that the tool would list, but that somebody has read and found right. Each line of the file has the
/// text's hash as it was then, the language and the text's name. New lines are spread over the file by their hashes, so
/// two people seldom write into the same place.
/// </summary>
sealed class Seen(string folder)
{
    /// <summary>Stands in place of a language: somebody has read all of them.</summary>
    public const string All = "all";

    readonly string _file = Path.Combine(folder, "languages", "seen.txt");

    HashSet<string> Lines => field ??= File.Exists(_file) ? [.. File.ReadLines(_file)] : [];

    public bool Has(TextRecord text, string language) =>
        Lines.Contains(LineOf(text, language)) || Lines.Contains(LineOf(text, All));

    /// <param name="known">All texts of the game: what they said before is of no use any more.</param>
    public void Mark(IEnumerable<TextRecord> texts, string language, IEnumerable<TextRecord> known)
    {
        Dictionary<string, string> now = known.ToDictionary(static text => text.Name, StateOf);
        Lines.UnionWith(texts.Select(text => LineOf(text, language)));
        Lines.RemoveWhere(line =>
            line.Split(' ', 3) is not [var state, _, var name] || now.GetValueOrDefault(name) != state
        );
        File.WriteAllLines(_file, Lines.Order(StringComparer.Ordinal));
    }

    static string LineOf(TextRecord text, string language) => $"{StateOf(text)} {language} {text.Name}";

    static string StateOf(TextRecord text) =>
        Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes($"{text.ko}\n{text.en}")).AsSpan(0, 4));
}
