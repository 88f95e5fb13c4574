/// <summary>When the account will be gone.</summary>
public sealed class AccountRequestDeletionResponse
{
    public string uid = "";
    public string status = "";
    public string deletionScheduledAt = "";
}
