using Engine;

/// <summary>
/// Stands in for a folder that can't be used. The game can be played, and says that nothing is saved.
/// </summary>
sealed class NoFiles : IFiles
{
    readonly string _reason;

    public NoFiles(string reason)
    {
        _reason = reason;
        Log.Warning($"[storage] nothing will be kept: {reason}");
    }

    public byte[]? Read(string name) => null;

    public bool Has(string name) => false;

    public void Write(string name, ReadOnlySpan<byte> content) =>
        throw new IOException($"{name} can't be kept: {_reason}");

    public void Append(string name, ReadOnlySpan<byte> content) => Write(name, content);

    public void Move(string from, string to) => throw new FileNotFoundException(from);

    public void Delete(string name) { }

    public void Flush() { }
}
