/// <summary>The mailbox.</summary>
public sealed class MailListResponse
{
    public bool ok;
    public List<MailboxBackendEntry> entries = [];
    public List<string> addedMailIds = [];
}

public sealed class MailboxBackendEntry
{
    public string mailId = "";
    public string origin = "";

    /// <summary>The mail to everybody that this is a copy of.</summary>
    public string sourceGlobalMailId = "";
    public string subject = "";
    public string body = "";
    public string language = "";
    /// <summary>
    /// Each entry holds the subject and body in one language, beside the mail's own subject, body
    /// and language above.
    /// </summary>
    public List<MailTranslationBackendEntry> translations = [];
    public string status = "";
    public long receivedAt;
    public long expiresAt;
    /// <summary>
    /// What the mail holds, not what was given: a claim answers with MailGrantedRewardDto, which
    /// adds the channel and the final count.
    /// </summary>
    public List<MailBackendRewardDto> rewards = [];
}

public sealed class MailTranslationBackendEntry
{
    public string lang = "";
    public string subject = "";
    public string body = "";
}
