using System.Globalization;
using Engine;

/// <summary>What the program says while no game runs, in the player's language.</summary>
static class PlayersWords
{
    /// <param name="sentence">
    /// The English of a text in content/texts/program.json. It is said as it stands when the translations can't be
    /// read: the game's own files may be what is missing.
    /// </param>
    public static string Say(FormattableString sentence, Options options)
    {
        try
        {
            Content content = new ContentReader(ContentFolder.Find(), [typeof(ContentRecord).Assembly])
            {
                SkipsUnknown = true,
            }.Read();
            string key = Translations.Whole(content, Texts.English).First(text => text.Value == sentence.Format).Key;
            return string.Format(
                CultureInfo.InvariantCulture,
                Translations.Whole(content, LanguageOf(content, options))[key],
                sentence.GetArguments()
            );
        }
        catch (Exception problem) when (problem is not OutOfMemoryException)
        {
            Log.Warning($"[texts] said in English: {problem.Message}");
            return FormattableString.Invariant(sentence);
        }
    }

    static string LanguageOf(Content content, Options options)
    {
        if (options.Locale is { } asked)
            return GameLanguage.CodeOf(content, asked) ?? Texts.English;
        string folder = options.Data ?? PlayerFolder.Find(PlayerFolder.Home);
        using var store = new KeyValueStore(
            Directory.Exists(folder) ? new FolderFiles(folder) : new NoFiles($"there is no folder \"{folder}\"")
        );
        return MorvekSystemLocaleSelector.GetStartupLocale(
            [
                .. content
                    .All<GameLanguage>()
                    .Where(static language => language.isComplete)
                    .Select(static language => language.Name),
            ],
            store
        ) ?? Texts.English;
    }
}
