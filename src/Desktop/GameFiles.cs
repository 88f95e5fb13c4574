using Engine;

/// <summary>What every game of this program shares: pictures, sounds and content.</summary>
sealed record GameFiles(PictureBook Pictures, SoundBook Sounds, Content Content, ContentReader Reader)
{
    /// <summary>Exists where the content was without mistakes, and is as old as that check.</summary>
    static string Checked => Path.Combine(AppContext.BaseDirectory, "content.checked");

    /// <param name="checks">Look at everything, also if nothing has changed since the last time.</param>
    public static GameFiles Read(bool checks)
    {
        DateTime now = DateTime.UtcNow;
        string folder = ContentFolder.Find(), baked = PictureBook.FindFolder();
        PictureBook? pictures = null;
        SoundBook? sounds = null;
        bool wasChecked = false;
        Parallel.Invoke(
            () => pictures = PictureBook.Load(baked, Path.Combine(folder, "art", "clips")),
            () => sounds = SoundBook.Load(baked),
            () => wasChecked = !checks && WasChecked(folder, baked));
        Content content = GameStart.ReadContent(folder, pictures!, sounds!, wasChecked, out ContentReader reader); // Loaded above.
        if (content.Mistakes.Count > 0) Forget();
        else if (!wasChecked) Remember(now);
        return new GameFiles(pictures!, sounds!, content, reader); // As above.
    }

    /// <summary>Lists all mistakes; the exit code says whether there are any. The next start needn't look again.</summary>
    public static int Check()
    {
        Content content = Read(checks: true).Content;
        foreach (ContentMistake mistake in content.Warnings.Concat(content.Mistakes)) Console.Error.WriteLine($"content/{mistake}");
        return content.Mistakes.Count == 0 ? 0 : 1;
    }

    /// <summary>Whether a file was saved since then. Folders count too: they are newer when one was added, renamed or deleted.</summary>
    internal static bool HasChanged(string folder, DateTime then) =>
        Directory.GetLastWriteTimeUtc(folder) > then || new DirectoryInfo(folder).EnumerateFileSystemInfos("*", SearchOption.AllDirectories).Any(file => file.LastWriteTimeUtc > then);

    static bool WasChecked(string folder, string baked)
    {
        if (!File.Exists(Checked)) return false;
        DateTime then = File.GetLastWriteTimeUtc(Checked);
        // The clock was set back since: nobody knows what is newer.
        if (then > DateTime.UtcNow) return false;
        // What content may name lies in these: pictures, sounds, music and the classes of the game.
        string[] named = [Path.Combine(baked, PictureBook.FileName), Path.Combine(baked, "sounds", "index.json"), Path.Combine(baked, "music", "index.json"), .. Directory.GetFiles(AppContext.BaseDirectory, "*.dll")];
        return !HasChanged(folder, then) && !Array.Exists(named, file => File.GetLastWriteTimeUtc(file) > then);
    }

    static void Forget()
    {
        try { File.Delete(Checked); }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException) { } // It is older than the mistake.
    }

    static void Remember(DateTime time)
    {
        try
        {
            File.WriteAllText(Checked, "");
            // What was saved while the content was read may not have been seen.
            File.SetLastWriteTimeUtc(Checked, time);
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException) { } // Then the next start looks again.
    }
}
