/// <summary>The account stays.</summary>
public sealed class AccountCancelDeletionResponse
{
    public string uid = "";
    public string status = "";
}
