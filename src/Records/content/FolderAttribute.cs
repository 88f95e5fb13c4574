/// <summary>
/// The records of this class lie in those folders of the content, or below them: one in each JSON file, named after the
/// file. A field of this type names one of them. With <see cref="Many"/> a file is a catalog of them by name. A
/// template in such a folder can hold its record as the tag "entry".
/// </summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class FolderAttribute(params string[] paths) : Attribute
{
    public IReadOnlyList<string> Paths => paths;
    public bool Many { get; init; }
}
