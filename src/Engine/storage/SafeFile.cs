using System.Text;

namespace Engine;

/// <summary>
/// One file that is whole at every moment, also when the machine stops in the middle of a write. The new content is
/// written beside the old one and takes its place when it is on the device; the old one is kept under ".previous".
/// </summary>
public sealed class SafeFile(IFiles files, string name)
{
    readonly Lock _lock = new();

    // Damaged files that another program held on to when they were to be set aside.
    readonly HashSet<string> _mustSetAside = [];

    bool _countsPrepared;

    /// <summary>Complete, but not yet in place: the newest text, should the program have ended there.</summary>
    string Fresh => name + ".tmp";

    /// <summary>
    /// The new text in a step that changes several files together. No reading looks there before that step is done.
    /// </summary>
    string Prepared => name + ".next";

    /// <summary>The text that the newest one has replaced.</summary>
    string Previous => name + ".previous";

    /// <summary>A damaged file was set aside, and its predecessor counts until the next write.</summary>
    string Newest => files.Has(name) ? name : Previous;

    public string Name => name;

    /// <summary>The last reading found a file that can't be used, and kept it under another name.</summary>
    public bool WasDamaged { get; private set; }

    /// <summary>
    /// The disk refused to give the file at the last reading. It may be undamaged, so it stays where it is, and nothing
    /// is written over it until it can be read.
    /// </summary>
    public bool IsRefused { get; private set; }

    public bool IsThere => files.Has(name);

    /// <summary>Moves a file that can't be used out of the way, and says so in the log.</summary>
    /// <param name="name">The kept file is named after this one, such as "save.json.broken-1".</param>
    public static void KeepDamaged(IFiles files, string damaged, string name)
    {
        string kept = FreeName(files, name, "broken");
        files.Move(damaged, kept);
        files.Flush();
        Log.Warning($"[storage] {damaged} can't be used and is kept as {kept}");
    }

    /// <summary>On the device when it returns.</summary>
    public void Write(string text) => Write(Encoding.UTF8.GetBytes(text));

    /// <inheritdoc cref="Write(string)"/>
    public void Write(ReadOnlySpan<byte> text)
    {
        lock (_lock)
        {
            Put(Fresh, text);
            PutInPlace(Fresh);
        }
    }

    /// <summary>
    /// Writes the text beside the file, where no reading takes it for the newest one until <see cref="SafeStep"/> puts
    /// it in place.
    /// </summary>
    internal void Prepare(ReadOnlySpan<byte> text)
    {
        lock (_lock)
        {
            Put(Prepared, text);
            // What an earlier write has left there would count as newer than this.
            if (files.Has(Fresh))
                files.Delete(Fresh);
        }
    }

    /// <summary>Takes the prepared text away. If that fails it only takes up room.</summary>
    internal void Unprepare()
    {
        try
        {
            files.Delete(Prepared);
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException) { }
    }

    /// <summary>
    /// Called when the step is done. From now on readings find the prepared text, also while the disk refuses to put it
    /// in place.
    /// </summary>
    internal void CountPrepared() => _countsPrepared = true;

    /// <summary>Does nothing when the text is in place already.</summary>
    internal void PutPreparedInPlace()
    {
        lock (_lock)
        {
            if (files.Has(Prepared))
                PutInPlace(Prepared);
            _countsPrepared = false;
        }
    }

    /// <summary>
    /// The newest content out of which `parse` makes something, or null. A file that it refuses, by null or an
    /// exception, is set aside under another name and reported; it is never overwritten. For one that the disk refuses,
    /// see <see cref="IsRefused"/>.
    /// </summary>
    public T? Read<T>(Func<string, T?> parse)
        where T : class
    {
        lock (_lock)
        {
            WasDamaged = IsRefused = false;
            if (_countsPrepared && Read(Prepared, parse) is { } done)
                return done;
            T? current = Read(name, parse);
            if (IsRefused)
                return Read(Previous, parse);
            if (current is null)
                TrySetAside(name);
            // The newest text lies here when a write was stopped, or found the old file held on to, before it could
            // replace that. A text that was only half written is refused, as is an empty one, and nothing is lost with
            // them.
            T? newest = Read(Fresh, text => text.Length == 0 ? null : parse(text));
            // If the disk refuses only that one, a whole text is in use, and to write nothing more would lose all that
            // follows.
            IsRefused &= current is null;
            if (newest is null)
                return current ?? ReadPrevious(parse);
            // Put in place at once, or the next write would begin by overwriting the only copy.
            try
            {
                PutInPlace(Fresh);
            }
            catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
            {
                Log.Error($"[storage] {name} could not be replaced", problem);
            }
            return newest;
        }
    }

    /// <summary>Takes the file away. Its newest text stays under another name.</summary>
    public void PutAside()
    {
        lock (_lock)
        {
            if (files.Has(Newest))
                files.Move(Newest, FreeName(files, name, "left"));
            foreach (string part in (string[])[Fresh, Prepared, Previous])
                files.Delete(part);
            files.Flush();
        }
    }

    /// <summary>Puts the file in the place of another one.</summary>
    public void MoveTo(SafeFile other)
    {
        lock (_lock)
        {
            string newest = Newest;
            if (!files.Has(newest))
                return;
            // What lies beside the other file would count in place of the moved one. What lies beside this one must be
            // gone before the move as well: after a power cut in between, the next start would take it for this file
            // and move that old text over the new one.
            foreach (string part in (string[])[other.Fresh, other.Prepared, Fresh, Prepared, Previous])
                if (part != newest)
                    files.Delete(part);
            files.Move(newest, other.Name);
            files.Flush();
        }
    }

    /// <summary>Throws when the disk refuses the file, for callers that must not go on as if there were none.</summary>
    /// <exception cref="IOException">It is there and can't be read.</exception>
    public void EnsureReadable()
    {
        lock (_lock)
            foreach (string part in (string[])[name, Previous])
                files.Read(part);
    }

    public void Delete()
    {
        lock (_lock)
        {
            foreach (string part in (string[])[Fresh, Prepared, Previous, name])
                files.Delete(part);
            files.Flush();
        }
    }

    void Put(string into, ReadOnlySpan<byte> text)
    {
        if (IsRefused)
            throw new IOException($"{name} could not be read, and nothing is written over it.");
        try
        {
            files.Write(into, text);
        }
        catch (IOException) when (_mustSetAside.Count == 0 && files.Has(name) && files.Has(Previous))
        {
            // On a full disk the newest counts more than the oldest.
            files.Delete(Previous);
            files.Write(into, text);
        }
    }

    void PutInPlace(string newest)
    {
        foreach (string damaged in _mustSetAside.ToArray())
            SetAside(damaged);
        if (files.Has(name))
            files.Move(name, Previous);
        files.Move(newest, name);
        files.Flush();
    }

    /// <summary>
    /// Reads the text before the newest one. If it is damaged, it is set aside as well: somebody may still mend it, so
    /// later writes must not take its place.
    /// </summary>
    T? ReadPrevious<T>(Func<string, T?> parse)
        where T : class
    {
        T? previous = Read(Previous, parse);
        if (previous is null && !IsRefused)
            TrySetAside(Previous);
        return previous;
    }

    T? Read<T>(string candidate, Func<string, T?> parse)
        where T : class
    {
        // Some editors put a mark of the byte order in front.
        try
        {
            return files.Read(candidate) is { } bytes
                ? parse(Encoding.UTF8.GetString(bytes).TrimStart('\uFEFF'))
                : null;
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            Log.Error($"[storage] {candidate} could not be read", problem);
            IsRefused = true;
            return null;
        }
        catch (Exception problem) when (problem is not OutOfMemoryException)
        {
            // The disk may be damaged, or our own reader has a mistake: the reason tells which.
            Log.Warning($"[storage] {candidate} can't be understood: {problem.GetType().Name}: {problem.Message}");
            return null;
        }
    }

    /// <summary>
    /// Moves a damaged file out of the way. If that fails, the next write tries again, and until then an older copy is
    /// read.
    /// </summary>
    void TrySetAside(string damaged)
    {
        try
        {
            SetAside(damaged);
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            Log.Error($"[storage] {damaged} could not be set aside", problem);
        }
    }

    void SetAside(string damaged)
    {
        if (files.Has(damaged))
        {
            WasDamaged = true;
            _mustSetAside.Add(damaged);
            KeepDamaged(files, damaged, name);
        }
        _mustSetAside.Remove(damaged);
    }

    static string FreeName(IFiles files, string name, string kind)
    {
        int number = 1;
        while (files.Has($"{name}.{kind}-{number}"))
            number++;
        return $"{name}.{kind}-{number}";
    }
}
