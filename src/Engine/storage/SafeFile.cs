using System.Text;

namespace Engine;

/// <summary>
/// One file that is whole at every moment, also when the machine stops in the middle of a write. The new content is written
/// beside the old one and takes its place when it is on the device; the old one is kept under ".previous".
/// </summary>
public sealed class SafeFile(IFiles files, string name)
{
    readonly Lock _lock = new();
    bool _mustSetAside;

    public string Name => name;

    /// <summary>The last reading found a file that can't be used, and kept it under another name.</summary>
    public bool WasDamaged { get; private set; }

    /// <summary>On the device when it returns.</summary>
    public void Write(string text) => Write(Encoding.UTF8.GetBytes(text));

    /// <inheritdoc cref="Write(string)"/>
    public void Write(ReadOnlySpan<byte> text)
    {
        lock (_lock)
        {
            try { files.Write(name + ".tmp", text); }
            catch (IOException) when (!_mustSetAside && files.Has(name) && files.Has(name + ".previous"))
            {
                // On a full disk the newest counts more than the oldest.
                files.Delete(name + ".previous");
                files.Write(name + ".tmp", text);
            }
            PutInPlace();
        }
    }

    /// <summary>
    /// The newest content out of which `parse` makes something, or null. A file that it refuses, by null or an exception, is
    /// set aside under another name and reported; it is never overwritten.
    /// </summary>
    public T? Read<T>(Func<string, T?> parse) where T : class
    {
        lock (_lock)
        {
            WasDamaged = false;
            T? current = Read(name, parse);
            if (current is null && files.Has(name)) TrySetAside();
            // A write that was cut off behind its content, or found the old file held on to, left the newest text here. Half
            // a temporary file is refused, and nothing is lost with it.
            if (Read(name + ".tmp", parse) is not { } newest) return current ?? Read(name + ".previous", parse);
            // At once, or the next write would begin by overwriting the only copy.
            try { PutInPlace(); }
            catch (Exception problem) when (problem is IOException or UnauthorizedAccessException) { Log.Error($"[storage] {name} could not be replaced", problem); }
            return newest;
        }
    }

    public void Delete()
    {
        lock (_lock)
        {
            foreach (string part in (string[])[name + ".tmp", name + ".previous", name]) files.Delete(part);
            files.Flush();
        }
    }

    void PutInPlace()
    {
        // Another program may have held on to the damaged file when it was found.
        if (_mustSetAside && files.Has(name)) SetAside();
        else if (files.Has(name)) files.Move(name, name + ".previous");
        _mustSetAside = false;
        files.Move(name + ".tmp", name);
        files.Flush();
    }

    T? Read<T>(string candidate, Func<string, T?> parse) where T : class
    {
        try { return files.Read(candidate) is { } bytes ? parse(Encoding.UTF8.GetString(bytes)) : null; }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            Log.Error($"[storage] {candidate} could not be read", problem);
            return null;
        }
        catch (Exception problem) when (problem is not OutOfMemoryException) { return null; }
    }

    /// <summary>What can't be moved now is moved with the next write, and until then an older copy is read.</summary>
    void TrySetAside()
    {
        try { SetAside(); }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException) { Log.Error($"[storage] {name} could not be set aside", problem); }
    }

    void SetAside()
    {
        int number = 1;
        while (files.Has($"{name}.broken-{number}")) number++;
        WasDamaged = _mustSetAside = true;
        files.Move(name, $"{name}.broken-{number}");
        _mustSetAside = false;
        files.Flush();
        Log.Warning($"[storage] {name} can't be used and is kept as {name}.broken-{number}");
    }
}
