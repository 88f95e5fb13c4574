/// <summary>Throws mails away.</summary>
public sealed class MailDeleteRequest
{
    public List<string> mailIds = [];
}

public sealed class MailDeleteResponse
{
    public bool ok;
    /// <summary>
    /// Only a number; the answer doesn't name the mails that went.
    /// </summary>
    public int deletedCount;
}
