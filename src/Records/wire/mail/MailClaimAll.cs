/// <summary>Takes what several mails hold.</summary>
public sealed class MailClaimAllRequest
{
    public List<string> mailIds = [];
    public string idempotencyKey = "";
}

public sealed class MailClaimAllResponse
{
    public bool ok;
    public List<string> claimedMailIds = [];
    /// <summary>
    /// One list for all the mails together; an entry doesn't tell which mail it came from.
    /// </summary>
    public List<MailGrantedRewardDto> rewards = [];
    public bool idempotent;
}
