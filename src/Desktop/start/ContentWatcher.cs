using System.Collections.Concurrent;
using System.Diagnostics;
using Engine;

/// <summary>Knows which content files were saved while the game runs.</summary>
sealed class ContentWatcher : IDisposable
{
    // Editors write a file in several goes, and half a file is full of mistakes.
    static readonly TimeSpan _quiet = TimeSpan.FromSeconds(0.1);

    readonly string _folder;
    readonly FileSystemWatcher _watcher;
    readonly ConcurrentDictionary<string, bool> _saved = new();
    long _newest;
    bool _hasWarned;

    /// <summary>Null where the system has no watchers left.</summary>
    public static ContentWatcher? Start(string folder)
    {
        try
        {
            return new ContentWatcher(folder);
        }
        catch (Exception problem) when (problem is IOException or PlatformNotSupportedException)
        {
            Warn(problem);
            return null;
        }
    }

    ContentWatcher(string folder)
    {
        _folder = folder;
        _watcher = new FileSystemWatcher(folder)
        {
            IncludeSubdirectories = true,
            NotifyFilter = NotifyFilters.FileName | NotifyFilters.LastWrite,
        };
        _watcher.Created += Note;
        _watcher.Changed += Note;
        _watcher.Renamed += Note;
        _watcher.Error += Warn;
        _watcher.EnableRaisingEvents = true;
    }

    /// <summary>The files that were saved since the last call, as paths below the content folder.</summary>
    public string[] Take()
    {
        if (_saved.IsEmpty || Stopwatch.GetElapsedTime(Volatile.Read(ref _newest)) < _quiet)
            return [];
        string[] paths = [.. _saved.Keys];
        foreach (string path in paths)
            _saved.TryRemove(path, out _);
        return [.. paths.Where(path => File.Exists(Path.Combine(_folder, path)))];
    }

    public void Dispose() => _watcher.Dispose();

    static void Warn(Exception problem) =>
        Log.Warning($"[content] saved files may count only after a restart: {problem.Message}");

    /// <summary>Hears of each folder for which the system has no watcher left.</summary>
    void Warn(object sender, ErrorEventArgs problem)
    {
        if (!_hasWarned)
            Warn(problem.GetException());
        _hasWarned = true;
    }

    void Note(object sender, FileSystemEventArgs saved)
    {
        Volatile.Write(ref _newest, Stopwatch.GetTimestamp());
        _saved[Path.GetRelativePath(_folder, saved.FullPath).Replace('\\', '/')] = true;
    }
}
