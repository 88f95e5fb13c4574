using System.Text.RegularExpressions;

namespace Engine;

/// <summary>What is wrong with the texts of a language, and what it still lacks.</summary>
public sealed partial class TranslationCheck(Content content, ContentReader reader, Fonts fonts)
{
    /// <summary>Pages for developers stay Korean and English.</summary>
    const string Folder = "texts/",
        ForDevelopers = Folder + "developers/";

    readonly Dictionary<string, Wanted> _wanted = reader
        .FindAll<TextRecord>()
        .Where(static found => !found.Path.StartsWith(ForDevelopers, StringComparison.Ordinal))
        // One that stands twice is a mistake of the content, which is told with the others.
        .DistinctBy(static found => found.Record.Name)
        .ToDictionary(static found => found.Record.Name, static found => new Wanted(found.Record, FileOf(found.Path)));

    /// <summary>All that a language needs.</summary>
    public IReadOnlyCollection<Wanted> All => _wanted.Values;

    /// <summary>What stands between angle brackets and is never read: colours, sizes, pictures.</summary>
    [GeneratedRegex("<[^<>]+>")]
    public static partial Regex Mark { get; }

    /// <summary>The mistakes in all languages that are marked as complete.</summary>
    public IEnumerable<ContentMistake> FindInComplete() => Complete.SelectMany(FindMistakes);

    /// <summary>One mistake for each text, however many languages lack it.</summary>
    public IEnumerable<ContentMistake> FindMissingInComplete() =>
        from language in Complete
        from missing in FindMissing(language)
        group language by missing into lacking
        select new ContentMistake(
            $"languages/*/{lacking.Key.File}",
            1,
            $"\"{lacking.Key.Text.Name}\" is missing in {string.Join(", ", lacking)}: {lacking.Key.Text.en}"
        );

    IEnumerable<string> Complete =>
        content
            .All<GameLanguage>()
            .Where(static language => language.isComplete)
            .Select(static language => language.Name)
            .Except([Texts.Korean, Texts.English]);

    public IEnumerable<Wanted> FindMissing(string language)
    {
        Dictionary<string, string> written = Translations.Read(content, language);
        return _wanted.Values.Where(text => !written.ContainsKey(text.Text.Name));
    }

    public IEnumerable<ContentMistake> FindMistakes(string language)
    {
        HashSet<string> met = [];
        string? font = content.Get<GameLanguage>(language).font;
        foreach (ContentFile file in Translations.Files(content.Folder, language))
        {
            // Read first, since that finds the mistakes.
            IReadOnlyList<ContentNode> texts = file.Root?.Parts ?? [];
            foreach (ContentMistake mistake in file.Mistakes)
                yield return mistake;
            foreach (ContentNode text in texts)
                if (WrongWith(text, font, met) is { } wrong)
                    yield return new(file.Path, text.Line, $"{text.Name}: {wrong}");
        }
    }

    string? WrongWith(ContentNode text, string? font, HashSet<string> met)
    {
        if (!text.IsText || text.Text.Length == 0)
            return "expected a text";
        if (!met.Add(text.Name))
            return "stands twice in this language";
        if (!_wanted.TryGetValue(text.Name, out Wanted? wanted))
            return "no text of the game is called so";
        if (TextRecord.HasBackslash(text.Text))
            return TextRecord.BackslashIsRead;
        SortedSet<string> blanks = TextRecord.Blanks(text.Text),
            english = TextRecord.Blanks(wanted.Text.en);
        if (!blanks.SetEquals(english))
            return $"fills {TextRecord.Shown(blanks)}, English fills {TextRecord.Shown(english)}";
        string marks = MarksOf(text.Text);
        if (marks != MarksOf(wanted.Text.en) && marks != MarksOf(wanted.Text.ko))
            return $"has {Shown(marks)}, English has {Shown(MarksOf(wanted.Text.en))}";
        string lacking = string.Concat(
            Mark.Replace(text.Text, "").EnumerateRunes().Where(rune => !fonts.Has(rune.Value, font)).Distinct()
        );
        return lacking.Length > 0 ? $"no font has {lacking}" : null;
    }

    static string Shown(string marks) => marks.Length > 0 ? marks : "no marks";

    /// <summary>
    /// The marks of a text, sorted, since their order is free. Line breaks are free too and left out.
    /// </summary>
    static string MarksOf(string text) =>
        string.Join(
            ' ',
            Mark.Matches(text)
                .Select(static mark => mark.Value)
                .Where(static mark => mark != "<br>")
                .Order(StringComparer.Ordinal)
        );

    /// <summary>
    /// Each file of texts has one of the same name in every language; names that stand in other files go by their
    /// folder.
    /// </summary>
    static string FileOf(string path) =>
        path.StartsWith(Folder, StringComparison.Ordinal) ? path[Folder.Length..] : $"{path.Split('/')[0]}.json";

    /// <param name="File">Below the folder of a language.</param>
    public sealed record Wanted(TextRecord Text, string File);
}
