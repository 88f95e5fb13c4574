using System.Runtime.CompilerServices;
using Engine;

/// <summary>What every game of this program shares: pictures, sounds and content.</summary>
sealed record GameFiles(PictureBook Pictures, SoundBook Sounds, Content Content, ContentReader Reader)
{
    /// <summary>The exit code of a check that found nothing but texts which some languages still lack.</summary>
    const int Untranslated = 3;

    /// <summary>Beside all else that a start does.</summary>
    /// <param name="isForDeveloper">
    /// Whoever changes content wants to hear of all mistakes, and to see each change at once.
    /// </param>
    public static Task<GameFiles> Begin(bool isForDeveloper) =>
        Task.Run(() =>
        {
            string baked = PictureBook.FindFolder();
            return Read(baked, () => !isForDeveloper && CheckedContent.IsMarked(ContentFolder.Find(), baked));
        });

    /// <param name="isChecked">If so, only what a game asks for is looked at.</param>
    public static GameFiles Read(string baked, Func<bool> isChecked)
    {
        string folder = ContentFolder.Find();
        Task<SoundBook> sounds = Task.Run(() => Whole("sounds", () => SoundBook.Load(baked)));
        Task<PictureBook> pictures = Task.Run(() =>
            Whole("pictures", () => PictureBook.Load(baked, Path.Combine(folder, "art", "clips")))
        );
        try
        {
            Content content = GameStart.ReadContent(
                folder,
                pictures,
                sounds,
                out ContentReader reader,
                Task.Run(isChecked)
            );
            return new GameFiles(pictures.GetAwaiter().GetResult(), sounds.GetAwaiter().GetResult(), content, reader);
        }
        // Whatever wanted a picture has failed with the same sentence.
        catch (AggregateException all)
            when (all.Flatten().InnerExceptions.OfType<CannotStartException>().FirstOrDefault() is { } damaged)
        {
            throw damaged;
        }
    }

    /// <summary>Baked files have no lines to mend: they were cut off while they were built or copied.</summary>
    public static T Whole<T>(string what, Func<T> read)
    {
        try
        {
            return read();
        }
        catch (Exception problem) when (problem is not OutOfMemoryException)
        {
            throw new CannotStartException(
                FormattableStringFactory.Create(
                    "Some game files are damaged. Build the game again, or copy it again from where you got it. "
                        + "({0}: {1})",
                    what,
                    problem.GetBaseException().Message
                )
            );
        }
    }

    /// <summary>Lists all mistakes; the exit code says whether there are any.</summary>
    public static int Check()
    {
        string baked = PictureBook.FindFolder();
        (_, _, Content content, ContentReader reader) = Read(baked, static () => false);
        int found = Check(content, reader);
        // A text that a language lacks is read in English, so the next start has nothing to look for.
        if (found is 0 or Untranslated)
            CheckedContent.SetMark(content.Folder, baked);
        return found;
    }

    internal static int Check(Content content, ContentReader reader)
    {
        var translations = new TranslationCheck(
            content,
            reader,
            new Fonts(Path.Combine(ContentFolder.Find(), "fonts"))
        );
        ContentMistake[] mistakes = [.. content.Mistakes, .. translations.FindInComplete()],
            missing = [.. translations.FindMissingInComplete()];
        foreach (ContentMistake mistake in content.Warnings.Concat(missing).Concat(mistakes))
            Console.Error.WriteLine($"content/{mistake}");
        return mistakes.Length > 0 ? 1
            : missing.Length > 0 ? Untranslated
            : 0;
    }
}
