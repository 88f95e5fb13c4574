using Engine;

/// <summary>What every game of this program shares: pictures, sounds and content.</summary>
sealed record GameFiles(PictureBook Pictures, SoundBook Sounds, Content Content, ContentReader Reader)
{
    public static GameFiles Read()
    {
        string folder = ContentFolder.Find(), baked = PictureBook.FindFolder();
        PictureBook? pictures = null;
        SoundBook? sounds = null;
        Parallel.Invoke(() => pictures = PictureBook.Load(baked, Path.Combine(folder, "art", "clips")), () => sounds = SoundBook.Load(baked));
        Content content = GameStart.ReadContent(folder, pictures!, sounds!, out ContentReader reader); // Loaded above.
        return new GameFiles(pictures!, sounds!, content, reader); // As above.
    }

    /// <summary>Lists all mistakes; the exit code says whether there are any.</summary>
    public static int Check()
    {
        Content content = Read().Content;
        foreach (ContentMistake mistake in content.Warnings.Concat(content.Mistakes)) Console.Error.WriteLine($"content/{mistake}");
        return content.Mistakes.Count == 0 ? 0 : 1;
    }
}
