namespace Engine;

/// <summary>The player's data folder. Tests put one in its place that can fail or forget.</summary>
public interface IFiles
{
    /// <summary>Null when there is no such file.</summary>
    byte[]? Read(string name);

    bool Has(string name);

    /// <summary>Where the player finds it.</summary>
    string PlaceOf(string name) => name;

    /// <summary>
    /// The content is on the device when this returns; the name may not be until <see cref="Flush"/>.
    /// </summary>
    void Write(string name, ReadOnlySpan<byte> content);

    /// <summary>
    /// At the end of the file, which is made if there is none. For what may be lost with the power: it comes onto the
    /// device in its own time.
    /// </summary>
    void Append(string name, ReadOnlySpan<byte> content);

    /// <summary>In one step, replacing what has that name.</summary>
    void Move(string from, string to);

    void Delete(string name);

    IReadOnlyList<string> Names();

    /// <summary>All names are on the device when this returns.</summary>
    void Flush();
}
