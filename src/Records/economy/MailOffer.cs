/// <summary>
/// A mail that every player gets once. Never rename it: under another name everybody would get it again.
/// </summary>
[Folder("mail", Many = true)]
public sealed class MailOffer : ContentRecord, IChecked
{
    /// <summary>In every language that the game speaks. The first one is for all others.</summary>
    public List<MailText> texts = [];
    public List<Gift> gifts = [];

    /// <summary>Everybody gets it. Otherwise the server sends it to those who have earned it.</summary>
    public bool isForAll = true;

    /// <summary>How many days it stays in the mailbox; 0 for ever.</summary>
    public int days;

    public void Check(ContentCheck check) => check.That(texts.Count > 0, texts.Count, name: nameof(texts));
}

public sealed class MailText
{
    public string language = "";
    public string subject = "";
    public string body = "";
}
