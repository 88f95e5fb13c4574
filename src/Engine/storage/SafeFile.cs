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
            // Another program may have held on to the damaged file when it was found.
            if (_mustSetAside) SetAside();
            files.Write(name + ".tmp", text);
            if (files.Has(name)) files.Move(name, name + ".previous");
            PutInPlace();
        }
    }

    /// <summary>
    /// The newest content that `isWhole` accepts, or null. A file that it refuses is set aside under another name and
    /// reported; it is never overwritten.
    /// </summary>
    public string? Read(Func<string, bool> isWhole)
    {
        lock (_lock)
        {
            WasDamaged = false;
            // A write that was cut off after its content reached the device left the newest text under ".tmp".
            foreach (string candidate in (string[])[name, name + ".tmp", name + ".previous"])
            {
                if (ReadBytes(candidate) is not { } bytes) continue;
                string text = Encoding.UTF8.GetString(bytes);
                if (Accepts(isWhole, text))
                {
                    // Put in place now, or the next write would begin by overwriting the only whole copy.
                    if (candidate == name + ".tmp") PutInPlace();
                    return text;
                }
                // Half a temporary file is what a cut-off write leaves: nothing is lost with it.
                if (candidate == name) SetAside();
            }
            return null;
        }
    }

    void PutInPlace()
    {
        files.Move(name + ".tmp", name);
        files.Flush();
    }

    public void Delete()
    {
        lock (_lock)
        {
            foreach (string part in (string[])[name + ".tmp", name + ".previous", name]) files.Delete(part);
            files.Flush();
        }
    }

    byte[]? ReadBytes(string candidate)
    {
        try { return files.Read(candidate); }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            Log.Error($"[storage] {candidate} could not be read", problem);
            // Whoever finds nothing begins anew, and the next writes would replace what is only out of reach for now.
            if (candidate == name) SetAside();
            return null;
        }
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

    static bool Accepts(Func<string, bool> isWhole, string text)
    {
        try { return isWhole(text); }
        catch (Exception problem) when (problem is not OutOfMemoryException) { return false; }
    }
}
