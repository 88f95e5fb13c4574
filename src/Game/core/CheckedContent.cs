using System.IO.Enumeration;
using Engine;

/// <summary>
/// Notes, in a file beside the baked pictures, that this content was found to be right with this code. A start that
/// finds the mark skips the check and reads only the content that it needs. The mark counts no longer once content or
/// code has changed. It is copied together with the game, so it holds nothing that copying changes.
/// </summary>
public static class CheckedContent
{
    public static bool IsMarked(string folder, string baked)
    {
        try
        {
            return File.Exists(Mark(baked))
                && File.ReadAllText(Mark(baked)) == Describe(folder, baked, out DateTime newest)
                && newest <= File.GetLastWriteTimeUtc(Mark(baked));
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    /// <summary>If the mark can't be written, every start checks the content again.</summary>
    public static void SetMark(string folder, string baked)
    {
        try
        {
            File.WriteAllText(Mark(baked), Describe(folder, baked, out _));
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[content] it can't be marked as checked: {problem.Message}");
        }
    }

    static string Mark(string baked) => Path.Combine(baked, "content.checked");

    static string Describe(string folder, string baked, out DateTime newest)
    {
        long bytes = 0;
        ulong names = 0;
        newest = File.GetLastWriteTimeUtc(Path.Combine(baked, PictureBook.FileName));
        var all = new FileSystemEnumerable<(string Name, long Length, DateTime Written)>(
            folder,
            static (ref file) => (NameOf(ref file), file.Length, file.LastWriteTimeUtc.UtcDateTime),
            new() { RecurseSubdirectories = true }
        )
        {
            ShouldIncludePredicate = static (ref file) =>
                !file.IsDirectory && (file.FileName.EndsWith(".json") || file.FileName.EndsWith(".xml")),
        };
        foreach ((string name, long length, DateTime written) in all)
        {
            // Added up, since every disk lists the files in another order.
            names += StableHash.Of(name);
            bytes += length;
            if (written > newest)
                newest = written;
        }
        return $"{names} {bytes} {typeof(GameStart).Module.ModuleVersionId} "
            + $"{typeof(Component).Module.ModuleVersionId} {typeof(ContentRecord).Module.ModuleVersionId}";
    }

    /// <summary>The file's path below the folder of the content, alike on all systems.</summary>
    static string NameOf(ref FileSystemEntry file) =>
        $"{file.Directory[file.RootDirectory.Length..]}/{file.FileName}".Replace('\\', '/');
}
