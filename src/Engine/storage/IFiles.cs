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
    /// Adds to the end of the file, and creates it if there is none. Nothing waits for the device, so the newest lines
    /// may be lost in a power cut.
    /// </summary>
    void Append(string name, ReadOnlySpan<byte> content);

    /// <summary>Gives the file another name in one step, and replaces the file that has it.</summary>
    void Move(string from, string to);

    void Delete(string name);

    /// <summary>All names are on the device when this returns.</summary>
    void Flush();
}
