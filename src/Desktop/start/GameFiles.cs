using System.Runtime.CompilerServices;
using Engine;

/// <summary>What every game of this program shares: pictures, sounds and content.</summary>
sealed record GameFiles(PictureBook Pictures, SoundBook Sounds, Content Content, ContentReader Reader)
{
    /// <summary>The exit code of a check that found nothing but texts which some languages still lack.</summary>
    const int Untranslated = 3;

    /// <summary>Reads the files in the background, while the rest of the program starts.</summary>
    /// <param name="isForDeveloper">
    /// Checks everything even if it was found to be right before: developers want to hear of all mistakes, and to see
    /// each change at once.
    /// </param>
    public static Task<GameFiles> Begin(bool isForDeveloper) =>
        Task.Run(() =>
        {
            string baked = PictureBook.FindFolder();
            return Read(baked, () => !isForDeveloper && CheckedContent.IsMarked(ContentFolder.Find(), baked));
        });

    /// <param name="isChecked">
    /// Whether all files were found to be right before. Then only those that a game asks for are read.
    /// </param>
    public static GameFiles Read(string baked, Func<bool> isChecked)
    {
        string folder = ContentFolder.Find();
        Task<SoundBook> sounds = Task.Run(() => ReadBaked("sounds", () => SoundBook.Load(baked)));
        Task<PictureBook> pictures = Task.Run(() =>
            ReadBaked("pictures", () => PictureBook.Load(baked, Path.Combine(folder, "art", "clips")))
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
        // Everything that needed a picture has failed with this same exception.
        catch (AggregateException all)
            when (all.Flatten().InnerExceptions.OfType<CannotStartException>().FirstOrDefault() is { } damaged)
        {
            throw damaged;
        }
    }

    /// <summary>
    /// Reads baked files. Nobody can mend a line in them, so where that fails the player is told to build or copy the
    /// game again.
    /// </summary>
    public static T ReadBaked<T>(string what, Func<T> read)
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
        // Missing translations are shown in English, so they are no reason to check everything again at the next start.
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
