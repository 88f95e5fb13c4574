using System.Collections.Concurrent;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Engine;

/// <summary>What the game could write where a text is filled in play.</summary>
static partial class LongestTexts
{
    const string LargestNumber = "2,147,483,647",
        LargestScore = "+9,223,372,036,854,775,807";

    /// <summary>What the server's pages and the program itself say is on none of its screens.</summary>
    static readonly string[] _elsewhere = ["page.", "program."];
    static readonly string[] _stylesOfNumbers = ["count", "number", "damage"];
    static readonly ConcurrentDictionary<(string Language, string? Style), string> _longest = [];

    /// <summary>Texts for developers, which exist only in Korean and English.</summary>
    static readonly Lazy<HashSet<string>> _forDevelopers = new(static () =>
        [
            .. Directory
                .GetFiles(Path.Combine(GameDriver.SharedContent.Folder, "texts", "developers"))
                .SelectMany(file => JsonNode.Parse(File.ReadAllText(file)).AsObject().Select(text => text.Key)),
        ]
    );

    /// <summary>The styles in which templates write each text that they name.</summary>
    static readonly Lazy<ILookup<string, string?>> _stylesByKey = new(static () =>
        GameDriver
            .SharedContent.All<Template>()
            .SelectMany(template =>
            {
                var texts = new List<Text>();
                template.Make().Object.GetAllInChildren(texts, alsoInactive: true);
                return texts;
            })
            .Where(text => text.text is not null)
            .ToLookup(text => text.text.Name, text => text.style?.Name)
    );

    /// <summary>The longest words or number that code could write into that text.</summary>
    public static string For(Text text)
    {
        string? style = text.style?.Name;
        if (style is "figure" or "headline")
            return LargestScore;
        if (_stylesOfNumbers.Contains(style))
            return LargestNumber;
        Texts texts = Game.Of<Texts>();
        return _longest.GetOrAdd((texts.Language, style), _ => Find(text.style, texts));
    }

    static string Find(TextStyle? style, Texts texts)
    {
        ILookup<string, string?> styles = _stylesByKey.Value;
        // What wraps can be any message that has no place of its own; a title or a button is as long as the longest one
        // that a file names.
        IEnumerable<string> known =
            style?.look.wraps != false
                ? GameDriver
                    .SharedContent.All<TextRecord>()
                    .Select(record => record.Name)
                    .Where(key =>
                        !_elsewhere.Any(key.StartsWith) && (!styles.Contains(key) || styles[key].Contains(style?.Name))
                    )
                : styles.Where(key => key.Contains(style?.Name)).Select(key => key.Key);
        if (texts.Language is not (Texts.Korean or Texts.English))
            known = known.Except(_forDevelopers.Value);
        return known
            .Select(key => WordsOfNumbers().Replace(texts.Get(key), "$1"))
            .MaxBy(static one => Tags().Replace(one, "").Length)
            ?? "";
    }

    /// <summary>Nobody sees them, so they make no text longer.</summary>
    [GeneratedRegex("<[^>]*>")]
    private static partial Regex Tags();

    /// <summary>Of the forms that a blank brings for its number, players see one.</summary>
    [GeneratedRegex(@"\{\d+:[^{}|]*\|[^{}|]*\|([^{}|]*)\}")]
    private static partial Regex WordsOfNumbers();
}
