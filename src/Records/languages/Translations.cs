/// <summary>
/// The texts of languages with a folder of their own, such as content/languages/de-DE: files of "key": "text". They are
/// read when the player chooses the language.
/// </summary>
public static class Translations
{
    const string Root = "languages/";

    /// <summary>
    /// This file lies beside the texts, but players never read it: it tells translators what the game's own words are
    /// in their language.
    /// </summary>
    const string WordList = "words.json";

    /// <param name="path">Below the content folder.</param>
    public static bool Holds(string path) =>
        path.StartsWith(Root, StringComparison.Ordinal) && path.IndexOf('/', Root.Length) > 0;

    /// <summary>Whether there is a language whose code begins so, such as "de" or "de-DE".</summary>
    public static bool Knows(string folder, string code) =>
        code.Length > 1
        && Directory
            .EnumerateDirectories(Path.Combine(folder, Root))
            .Any(language => Path.GetFileName(language).StartsWith(code, StringComparison.OrdinalIgnoreCase));

    /// <summary>The texts by key. Those that can't be read are left out, so players see them in English.</summary>
    public static Dictionary<string, string> Read(Content content, string language)
    {
        Dictionary<string, string> texts = content.Find<GameLanguage>(language)?.basedOn is { } other
            ? Read(content, other)
            : [];
        foreach (ContentFile file in Files(content.Folder, language))
        foreach (ContentNode text in TextsIn(file))
            texts[text.Name] = text.Text;
        return texts;
    }

    /// <summary>
    /// All texts in that language, also Korean and English. For programs that read them only now and then.
    /// </summary>
    public static IReadOnlyDictionary<string, string> Whole(Content content, string language) =>
        content.Said.GetOrAdd(
            language,
            static (language, content) =>
            {
                string field = language == GameLanguage.Korean ? "ko" : "en";
                Dictionary<string, string> all = [];
                foreach (ContentFile file in FilesBelow(content.Folder, "texts"))
                foreach (ContentNode text in TextsIn(file))
                    all[text.Name] = text.Part(field)?.Text ?? "";
                foreach ((string name, string text) in Read(content, language))
                    all[name] = text;
                return all;
            },
            content
        );

    public static IEnumerable<ContentFile> Files(string folder, string language) =>
        Directory.Exists(Path.Combine(folder, Root, language))
            ? FilesBelow(folder, Root + language).Where(static file => Path.GetFileName(file.Path) != WordList)
            : [];

    /// <summary>
    /// English words that have a meaning in the game, with their translation. For English itself, with an explanation.
    /// </summary>
    public static Dictionary<string, string> Words(Content content, string language)
    {
        Dictionary<string, string> words = content.Find<GameLanguage>(language)?.basedOn is { } other
            ? Words(content, other)
            : [];
        if (File.Exists(Path.Combine(content.Folder, Root, language, WordList)))
            foreach (ContentNode word in TextsIn(new(content.Folder, $"{Root}{language}/{WordList}", null)))
                words[word.Name] = word.Text;
        return words;
    }

    static IEnumerable<ContentFile> FilesBelow(string folder, string part) =>
        Directory
            .EnumerateFiles(Path.Combine(folder, part), "*.json", SearchOption.AllDirectories)
            .Select(file => Path.GetRelativePath(folder, file).Replace('\\', '/'))
            .Where(static path => !ContentReader.IsHidden(path))
            .Order(StringComparer.Ordinal)
            .Select(path => new ContentFile(folder, path, null));

    static IEnumerable<ContentNode> TextsIn(ContentFile file) => file.Root?.Parts ?? [];
}
