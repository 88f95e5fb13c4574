/// <summary>Tells that the account won't be deleted.</summary>
public sealed class AccountCancelDeletionResponse
{
    public string uid = "";
    public string status = "";
}
