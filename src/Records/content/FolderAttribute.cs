namespace Engine;

/// <summary>
/// The records of this class lie in that folder of the content, or below it: one in each JSON file, named after the file.
/// A field of this type names one of them. With <see cref="Many"/> a file is a catalog of them by name, or a list.
/// </summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class FolderAttribute(string path) : Attribute
{
    public string Path => path;
    public bool Many { get; init; }
}
