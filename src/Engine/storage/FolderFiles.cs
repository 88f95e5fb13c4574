using System.Collections.Concurrent;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Files in a folder of the disk.</summary>
public sealed partial class FolderFiles : IFiles
{
    readonly string _folder;

    // Folders in which names came or went. A flush must reach each of them, since every folder keeps its own names.
    readonly ConcurrentDictionary<string, bool> _changedFolders = [];

    public FolderFiles(string folder)
    {
        _folder = Path.TrimEndingDirectorySeparator(Path.GetFullPath(folder));
        Directory.CreateDirectory(folder);
    }

    public byte[]? Read(string name)
    {
        try
        {
            return IsMissing(name) ? null : Patiently(() => File.ReadAllBytes(Full(name)));
        }
        catch (Exception missing) when (missing is FileNotFoundException or DirectoryNotFoundException)
        {
            return null;
        }
    }

    public bool Has(string name) => File.Exists(Full(name));

    public string PlaceOf(string name) => Full(name);

    public void Write(string name, ReadOnlySpan<byte> content)
    {
        string file = Full(name);
        Directory.CreateDirectory(NoteFolder(file));
        using FileStream stream = Open(file, FileMode.Create);
        Put(content, stream);
        stream.Flush(flushToDisk: true);
    }

    public void Append(string name, ReadOnlySpan<byte> content)
    {
        string file = Full(name);
        Directory.CreateDirectory(NoteFolder(file));
        using FileStream stream = Open(file, FileMode.Append);
        Put(content, stream);
    }

    public void Move(string from, string to)
    {
        Patiently(() => File.Move(Full(from), Full(to), overwrite: true));
        NoteFolder(Full(to));
    }

    public void Delete(string name)
    {
        try
        {
            Patiently(() => File.Delete(Full(name)));
            NoteFolder(Full(name));
        }
        catch (DirectoryNotFoundException) { }
    }

    public void Flush()
    {
        // Windows keeps the names of a journalled disk by itself and opens no folders.
        if (OperatingSystem.IsWindows())
            return;
        foreach (string changed in _changedFolders.Keys)
        {
            // Forgotten first, since a name that comes meanwhile needs another flush.
            _changedFolders.TryRemove(changed, out _);
            Flush(changed);
        }
        Flush(_folder);
    }

    static FileStream Open(string file, FileMode mode)
    {
        var options = new FileStreamOptions
        {
            Mode = mode,
            Access = FileAccess.Write,
            Share = mode == FileMode.Append ? FileShare.Read : FileShare.None,
            BufferSize = 1,
        };
        // With the keys in these files, others who use this machine could play in the player's name.
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        return new FileStream(file, options);
    }

    static void Put(ReadOnlySpan<byte> content, FileStream into)
    {
        try
        {
            into.Write(content);
        }
        // What .NET makes of a limit on the size of files.
        catch (ArgumentOutOfRangeException tooLarge)
        {
            throw new IOException($"{into.Name} would be larger than files may be here.", tooLarge);
        }
    }

    static void Flush(string folder)
    {
        // Some file systems refuse to open or to sync a folder, and nothing more can be done there.
        int opened = OpenToRead(folder, 0);
        if (opened < 0)
            return;
        Sync(opened);
        Close(opened);
    }

    /// <summary>
    /// Most files that are asked for don't exist yet, and the first exception of a program holds up its start.
    /// File.Exists won't do: it also says no where the file may not be read.
    /// </summary>
    bool IsMissing(string name) => new FileInfo(Full(name)).Attributes == (FileAttributes)(-1);

    string NoteFolder(string file)
    {
        string folder = Path.GetDirectoryName(file)!; // It lies in the data folder, so it has one above it.
        if (folder != _folder)
            _changedFolders[folder] = true;
        return folder;
    }

    /// <summary>
    /// Virus scanners and backups hold on to a new file for a moment. A save must not be given up for that.
    /// </summary>
    static T Patiently<T>(Func<T> work)
    {
        const int Tries = 5,
            WaitMilliseconds = 40;
        for (int tried = 1; ; tried++)
            try
            {
                return work();
            }
            catch (Exception held)
                when (tried < Tries
                    && held is IOException or UnauthorizedAccessException
                    && held is not (FileNotFoundException or DirectoryNotFoundException)
                )
            {
                Thread.Sleep(WaitMilliseconds * tried);
            }
    }

    static void Patiently(Action work) =>
        Patiently(() =>
        {
            work();
            return true;
        });

    string Full(string name)
    {
        string full = Path.GetFullPath(Path.Combine(_folder, name));
        if (!full.StartsWith(_folder + Path.DirectorySeparatorChar, StringComparison.Ordinal))
            throw new ArgumentException($"\"{name}\" lies outside of the data folder.");
        return full;
    }

    [LibraryImport("libc", EntryPoint = "open", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int OpenToRead(string path, int flags);

    [LibraryImport("libc", EntryPoint = "fsync")]
    private static partial int Sync(int file);

    [LibraryImport("libc", EntryPoint = "close")]
    private static partial int Close(int file);
}
