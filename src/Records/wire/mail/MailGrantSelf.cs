/// <summary>Sends the player something that he has earned but could not take at once.</summary>
public sealed class MailGrantSelfRequest
{
    public string subject = "";
    public string body = "";
    public List<MailBackendRewardDto> rewards = [];

    /// <summary>Why the player has earned it. The server knows what that gives.</summary>
    public string reasonCode = "";
    public int expiresAfterDays;
    public string idempotencyKey = "";
}

public sealed class MailGrantSelfResponse
{
    public bool ok;
    public string mailId = "";
    public List<string> addedMailIds = [];
}
