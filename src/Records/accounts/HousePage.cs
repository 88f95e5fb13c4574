/// <summary>
/// A page that players agree to before they play. Whoever changes what it means raises its version, and everybody is
/// asked again. The server shows it under the name of its file.
/// </summary>
[Folder("terms")]
public sealed class HousePage : ContentRecord
{
    public required string version;

    /// <summary>These are keys of texts, one for each paragraph.</summary>
    public required string title;
    public required List<string> text;
}
