/// <summary>Takes what a mail holds.</summary>
public sealed class MailClaimRequest
{
    public string mailId = "";
    /// <summary>
    /// Keep the same key when a claim is sent again, so that a retry can be told from a new claim.
    /// </summary>
    public string idempotencyKey = "";
}

public sealed class MailClaimResponse
{
    public bool ok;
    public string error = "";
    public string mailId = "";
    public List<MailGrantedRewardDto> rewards = [];
    public bool idempotent;
}
