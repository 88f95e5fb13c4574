/// <summary>Mails to everybody that have now come to this player.</summary>
public sealed class MailSyncResponse
{
    public bool ok;
    public List<string> addedMailIds = [];
}
