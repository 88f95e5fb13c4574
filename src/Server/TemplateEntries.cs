namespace Server;

/// <summary>Templates belong to the game. The server reads only the records that stand in them.</summary>
sealed class TemplateEntries : IContentFormat
{
    public string Ending => ".xml";
    public Type Type => typeof(Unread);

    public object Begin(string name) => new Unread();

    public void Fill(IReadOnlyList<ContentFile> files) { }

    public IReadOnlyList<object> ChangedWith(object thing) => [thing];

    sealed class Unread;
}
