namespace Server;

/// <summary>
/// Skips the game's object templates when content is read. The server only needs the records inside them.
/// </summary>
sealed class TemplateEntries : IContentFormat
{
    public string Ending => ".xml";
    public Type Type => typeof(Unread);

    public object Begin(string name) => new Unread();

    public void Fill(IReadOnlyList<ContentFile> files) { }

    public IReadOnlyList<object> ChangedWith(object thing) => [thing];

    sealed class Unread;
}
