/// <summary>
/// Terms that players accept before they play. Raise the version when their meaning changes, and everybody is asked
/// again. The server shows it under the name of its file.
/// </summary>
[Folder("terms")]
public sealed class HousePage : ContentRecord
{
    public required string version;

    /// <summary>Keys of texts: one for the title, and one for each paragraph.</summary>
    public required string title;
    public required List<string> text;
}
