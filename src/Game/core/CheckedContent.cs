using Engine;

/// <summary>
/// The mark beside the baked pictures which says that this content was checked with this code. Then a start needs no second
/// look: it reads only what it needs. Whatever was saved since, or built anew, is checked again.
/// </summary>
public static class CheckedContent
{
    public static bool IsMarked(string folder, string baked)
    {
        try { return File.Exists(Mark(baked)) && File.ReadAllText(Mark(baked)) == Describe(folder, baked); }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException) { return false; }
    }

    /// <summary>Where nothing can be written, each start checks by itself.</summary>
    public static void SetMark(string folder, string baked)
    {
        try { File.WriteAllText(Mark(baked), Describe(folder, baked)); }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException) { Log.Warning($"[content] it can't be marked as checked: {problem.Message}"); }
    }

    static string Mark(string baked) => Path.Combine(baked, "content.checked");

    static string Describe(string folder, string baked)
    {
        (long files, long bytes, long newest) = (0, 0, File.GetLastWriteTimeUtc(Path.Combine(baked, PictureBook.FileName)).Ticks);
        foreach (string ending in new[] { "*.json", "*.xml" })
            foreach (FileInfo file in new DirectoryInfo(folder).EnumerateFiles(ending, SearchOption.AllDirectories))
                (files, bytes, newest) = (files + 1, bytes + file.Length, Math.Max(newest, file.LastWriteTimeUtc.Ticks));
        return $"{files} {bytes} {newest} {typeof(GameStart).Module.ModuleVersionId} {typeof(Component).Module.ModuleVersionId} {typeof(ContentRecord).Module.ModuleVersionId}";
    }
}
