/// <summary>A lesson was learnt.</summary>
public sealed class TutorialSetDoneResponse
{
    public bool ok;
    public string etag = "";

    /// <summary>False when the server knew it.</summary>
    public bool changed;
}
