using Engine;

/// <summary>
/// A disk whose power can be cut without the game noticing: once the plug is pulled, nothing that the game writes is
/// kept.
/// </summary>
sealed class Plug(IFiles disk) : IFiles
{
    public volatile bool IsPulled;

    public byte[]? Read(string name) => disk.Read(name);

    public bool Has(string name) => disk.Has(name);

    public void Write(string name, ReadOnlySpan<byte> content)
    {
        if (!IsPulled)
            disk.Write(name, content);
    }

    public void Append(string name, ReadOnlySpan<byte> content)
    {
        if (!IsPulled)
            disk.Append(name, content);
    }

    public void Move(string from, string to)
    {
        if (!IsPulled)
            disk.Move(from, to);
    }

    public void Delete(string name)
    {
        if (!IsPulled)
            disk.Delete(name);
    }

    public void Flush()
    {
        if (!IsPulled)
            disk.Flush();
    }
}
